// Runs before every command. Uses only old syntax, because an outdated Node couldn't even parse the other scripts.
const wanted = [20, 19, 4];
const found = process.versions.node.split('.').map(Number);
const different = wanted.findIndex((part, index) => part !== found[index]);
if (different >= 0 && found[different] < wanted[different]) {
  console.error(`\nThis project needs Node ${wanted.join('.')} or newer; this is ${process.versions.node}.\n`);
  process.exit(1);
}
