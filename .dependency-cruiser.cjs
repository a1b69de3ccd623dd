const features = 'documents|viewer|comments|upload|folders|sharing|organizations|notifications|links|profile';

/** Tables that import nothing: file marks, avatar colours and dialog pictures are chosen by services. */
const designTables = '^src/ui/(theme/colors|images/imageAssets)\\.ts$';

/** Each layer may import itself and those left of it. */
const layers = [
  ['platform', '^src/platform/'],
  ['xfdf', '^src/viewer-bridge/(xfdf/|documentRights)'],
  ['state', '^src/state/'],
  ['services', '^src/services/'],
  ['ui', '^src/ui/'],
  ['features', `^src/(${features}|viewer-bridge/document-view)/`],
  ['shell', '^src/shell/'],
];

module.exports = {
  forbidden: [
    { name: 'no-cycles', severity: 'error', from: {}, to: { circular: true } },
    ...layers.slice(0, -1).map(([name, path], index) => ({
      name: `${name}-imports-downwards`,
      severity: 'error',
      from: { path },
      to: {
        path: layers
          .slice(index + 1)
          .map(([, higher]) => higher)
          .join('|'),
        pathNot: designTables,
      },
    })),
    {
      name: 'folders-never-below-documents',
      severity: 'error',
      from: { path: '^src/documents/' },
      to: { path: '^src/folders/' },
    },
  ],
  options: {
    doNotFollow: { path: 'node_modules' },
    exclude: { path: 'node_modules|\\.test\\.' },
    tsConfig: { fileName: 'tsconfig.json' },
    // Type-only imports vanish when compiled, so they may point upwards.
    tsPreCompilationDeps: false,
    enhancedResolveOptions: { extensions: ['.ts', '.tsx', '.js', '.json'] },
  },
};
