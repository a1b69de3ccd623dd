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

/** Exceptions, because services choose colours and images. These files import nothing themselves. */
const designTables = '^src/ui/(theme/colors|images/imageAssets)\\.ts$';

module.exports = {
  forbidden: [
    {
      name: 'no-cycles',
      comment: 'Types count: one that several files need lies in a file of its own.',
      severity: 'error',
      from: {},
      to: { circular: true },
    },
    {
      name: 'every-folder-has-its-place',
      comment: 'A new folder in src joins the list above.',
      severity: 'error',
      from: { path: '^src/', pathNot: `^src/(${order.join('|')}|assets)/` },
      to: {},
    },
    ...order.slice(0, -1).map((folder, place) => ({
      name: `${folder}-imports-what-stands-before-it`,
      severity: 'error',
      from: { path: `^src/${folder}/` },
      to: {
        path: `^src/(${order.slice(place + 1).join('|')})/`,
        pathNot: designTables,
        // Allows type-only imports, which don't exist at runtime.
        preCompilationOnly: false,
      },
    })),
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
