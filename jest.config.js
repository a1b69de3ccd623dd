const foreignSourcesToCompile = [
  '(jest-)?react-native',
  '@react-native',
  '@react-native-community',
  'expo',
  '@expo',
  '@react-navigation',
  '@sentry/react-native',
  '@gorhom',
  '@noble',
  '@reduxjs',
  'react-redux',
  'immer',
  'reselect',
  'redux',
  'redux-thunk',
  'uuid',
  'graphql-ws',
  'lottie-react-native',
  'nitro-core',
];

const shared = {
  setupFilesAfterEnv: ['<rootDir>/jest/endTimers.js'],
  moduleNameMapper: { '^@/(.*)$': '<rootDir>/src/$1' },
  transformIgnorePatterns: [
    `/node_modules/(?!(${foreignSourcesToCompile.join('|')}))`,
    '/node_modules/react-native-reanimated/plugin/',
    '/node_modules/@react-native/babel-preset/',
  ],
  testPathIgnorePatterns: ['/node_modules/', '/dist/', '/build/', '<rootDir>/e2e/'],
};

module.exports = {
  // A file's first test also compiles its imports, which alone can take the default five seconds on a busy machine.
  testTimeout: 30_000,
  // Workers with a large heap take so long to exit that Jest mistakes it for a leak. So they restart in between.
  workerIdleMemoryLimit: '300MB',
  projects: [
    {
      ...shared,
      displayName: 'app',
      preset: 'jest-expo/android',
      setupFiles: ['<rootDir>/jest/setup.js'],
      testMatch: ['<rootDir>/src/**/*.test.ts?(x)'],
      testPathIgnorePatterns: [...shared.testPathIgnorePatterns, '\\.web\\.test\\.tsx?$'],
    },
    {
      ...shared,
      displayName: 'browser twins',
      preset: 'jest-expo/web',
      setupFiles: ['<rootDir>/jest/setupWeb.js'],
      testMatch: ['<rootDir>/src/**/*.web.test.ts'],
    },
    {
      ...shared,
      displayName: 'viewer page',
      testEnvironment: 'node',
      testMatch: ['<rootDir>/viewer-page/**/*.test.ts'],
    },
    {
      ...shared,
      displayName: 'local service',
      testEnvironment: 'node',
      testMatch: ['<rootDir>/local-service/**/*.test.ts'],
    },
  ],
};
