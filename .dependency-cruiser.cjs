/** One subject, one folder. Each may import itself and those that stand before it. */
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

/** Tables that import nothing: file marks, avatar colours and dialog pictures are chosen by services. */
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
        // Type-only imports vanish when compiled, so they may point upwards.
        preCompilationOnly: false,
      },
    })),
  ],
  options: {
    doNotFollow: { path: 'node_modules' },
    exclude: { path: 'node_modules|\\.test\\.' },
    // With a JSX mode set, `<Data>(…) =>` in a .ts file would be read as markup and the file's imports be missed.
    tsConfig: { fileName: 'tsconfig.imports.json' },
    tsPreCompilationDeps: 'specify',
    enhancedResolveOptions: { extensions: ['.ts', '.tsx', '.js', '.json'] },
  },
};
