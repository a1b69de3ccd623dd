const longestCode = 16;

/** Huffman codes as a JPEG lists them. */
export interface CodeTable {
  /** The number of codes of each length, beginning with one bit. */
  counts: Uint8Array;
  /** What the codes stand for, from the shortest to the longest code. */
  symbols: Uint8Array;
}

function* codesOf({ counts, symbols }: CodeTable) {
  let [code, at] = [0, 0];
  for (let length = 1; length <= longestCode; length++, code *= 2) {
    for (let left = counts[length - 1]; left > 0; left--) yield { symbol: symbols[at++], code: code++, length };
  }
}

/** Returns the length and symbol of the code with which each possible sequence of 16 bits begins. */
export function decoderFor(table: CodeTable): Uint16Array {
  const decoder = new Uint16Array(1 << longestCode);
  for (const { symbol, code, length } of codesOf(table)) {
    const rest = longestCode - length;
    decoder.fill((length << 8) | symbol, code << rest, (code + 1) << rest);
  }
  return decoder;
}

/** Returns the length and code of each symbol. */
export function encoderFor(table: CodeTable): Uint32Array {
  const encoder = new Uint32Array(256);
  for (const { symbol, code, length } of codesOf(table)) encoder[symbol] = (length << longestCode) | code;
  return encoder;
}

/** Returns the best table for symbols that occur this often. The method is that of the JPEG standard. */
export function tableFor(frequencies: Uint32Array): CodeTable {
  const symbols = [...frequencies.keys()].filter((symbol) => frequencies[symbol] > 0);
  // The extra symbol gets the code that consists only of ones, which isn't allowed.
  let groups = [
    ...symbols.map((symbol) => ({ weight: frequencies[symbol], members: [symbol] })),
    { weight: 0, members: [-1] },
  ];
  const lengths = new Map<number, number>();
  while (groups.length > 1) {
    groups.sort((a, b) => b.weight - a.weight);
    const [one, other] = groups.slice(-2);
    const members = [...one.members, ...other.members];
    for (const member of members) lengths.set(member, (lengths.get(member) ?? 0) + 1);
    groups = [...groups.slice(0, -2), { weight: one.weight + other.weight, members }];
  }
  const counts = new Array<number>(symbols.length + 2).fill(0);
  for (const length of lengths.values()) counts[length]++;
  for (let length = counts.length - 1; length > longestCode; length--) {
    while (counts[length] > 0) {
      // Two long codes make room for each other: one moves up, the other beside a shorter code.
      let shorter = length - 2;
      while (counts[shorter] === 0) shorter--;
      counts[length] -= 2;
      counts[length - 1]++;
      counts[shorter + 1] += 2;
      counts[shorter]--;
    }
  }
  const longest = counts.findLastIndex((count) => count > 0);
  counts[longest]--;
  symbols.sort((a, b) => (lengths.get(a) ?? 0) - (lengths.get(b) ?? 0));
  return {
    counts: Uint8Array.from({ length: longestCode }, (_, at) => counts[at + 1] ?? 0),
    symbols: Uint8Array.from(symbols),
  };
}
