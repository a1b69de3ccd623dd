/** A part of Android's manifest: addresses and files that the app offers to open. */
export interface IntentFilter {
  data?: { $: Record<string, string> }[];
}

/** Android looks no further than the next place where the sign after the asterisk stands. */
const asPattern = (pattern: string) => new RegExp(`^${pattern.replace(/\.\*(.)/g, '[^$1]*$1')}$`);

/** Whether Android opens the app with an address, and not the browser: once the host has agreed to it. */
export function isClaimed(filters: IntentFilter[], address: string) {
  const [, scheme, host, path = ''] = /^([^:]+):\/\/([^/?#:]*)(?::\d+)?([^?#]*)/.exec(address) ?? [];
  return filters.some(({ data = [] }) => {
    // Android takes the entries of a filter apart: each host goes with each path.
    const valuesOf = (name: string) => data.flatMap(({ $ }) => $[`android:${name}`] ?? []);
    const hosts = valuesOf('host');
    const paths = [
      ...valuesOf('path').map((exact) => path === exact),
      ...valuesOf('pathPrefix').map((prefix) => path.startsWith(prefix)),
      ...valuesOf('pathPattern').map((pattern) => asPattern(pattern).test(path)),
    ];
    const hasHost = !hosts.length || hosts.includes(host);
    return valuesOf('scheme').includes(scheme) && hasHost && (!paths.length || paths.includes(true));
  });
}
