/** An `<intent-filter>` of Android's manifest. */
export interface IntentFilter {
  data?: { $: Record<string, string> }[];
}

/** In a `pathPattern`, ".*" ends at the first occurrence of the character that follows it. */
const asPattern = (pattern: string) => new RegExp(`^${pattern.replace(/\.\*(.)/g, '[^$1]*$1')}$`);

/** True if Android opens the URL in the app instead of the browser, given that the host has confirmed the app. */
export function isClaimed(filters: IntentFilter[], url: string) {
  const [, scheme, host, path = ''] = /^([^:]+):\/\/([^/?#:]*)(?::\d+)?([^?#]*)/.exec(url) ?? [];
  return filters.some(({ data = [] }) => {
    // Android combines the `<data>` entries of a filter: any of the hosts with any of the paths.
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
