/** Each folder can import itself and those before it in this list. */
const order = [
  'platform',
  'xfdf',
  'state',
  'services',
  'ui',
  'viewer-bridge',
  'comments',
  'upload',
  'cloud',
  'documents',
  'organizations',
  'session',
  'folders',
  'sharing',
  'transfer',
  'viewer',
  'search',
  'onboarding',
  'links',
  'notifications',
  'live',
  'profile',
  'gates',
  'home',
  'shell',
];

/** The same for the folders of `src/platform`. */
const platformOrder = [
  'basics',
  'settings',
  'storage',
  'telemetry',
  'files',
  'webViews',
  'signIn',
  'arrivals',
  'screen',
];

/** The same for the folders of `src/viewer`. The files beside them are shared by all, or put everything together. */
const viewerOrder = [
  'session',
  'outbox',
  'stamps',
  'annotations',
  'collaboration',
  'bookmarks',
  'comments',
  'saving',
  'opening',
  'device',
  'cloud',
  'signatures',
  'toolbars',
  'notices',
  'menu',
];

/** Exceptions, because services choose colours and images. These files import nothing themselves. */
const designTables = '^src/ui/(theme/colors|images/imageAssets)\\.ts$';

const oneWayRules = (parent, folders, ...others) => [
  {
    name: `every-folder-of-${parent}-has-its-place`,
    comment: 'Add a new folder to its list above.',
    severity: 'error',
    from: { path: `^${parent}/[^/]+/`, pathNot: `^${parent}/(${[...folders, ...others].join('|')})/` },
    to: {},
  },
  ...folders.slice(0, -1).map((folder, place) => ({
    name: `${folder}-imports-what-stands-before-it`,
    severity: 'error',
    from: { path: `^${parent}/${folder}/` },
    to: {
      path: `^${parent}/(${folders.slice(place + 1).join('|')})/`,
      pathNot: designTables,
      // Allows type-only imports, which don't exist at runtime.
      preCompilationOnly: false,
    },
  })),
];

module.exports = {
  forbidden: [
    {
      name: 'no-cycles',
      comment: 'Types count: one that several files need lies in a file of its own.',
      severity: 'error',
      from: {},
      to: { circular: true },
    },
    ...oneWayRules('src', order, 'assets'),
    ...oneWayRules('src/platform', platformOrder),
    ...oneWayRules('src/viewer', viewerOrder),
  ],
  options: {
    doNotFollow: { path: 'node_modules' },
    exclude: { path: 'node_modules|\\.test\\.' },
    // Sets no JSX mode. Otherwise, `<Data>(…) =>` in a .ts file would be parsed as JSX, and the file's imports missed.
    tsConfig: { fileName: 'tsconfig.imports.json' },
    tsPreCompilationDeps: 'specify',
    enhancedResolveOptions: { extensions: ['.ts', '.tsx', '.js', '.json'] },
  },
};
