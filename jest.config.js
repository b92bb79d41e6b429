// A zone with summer time, so that day arithmetic which ignores it fails here first.
process.env.TZ = 'Europe/Berlin';
process.env.EXPO_PUBLIC_API_BASE_URL = 'https://service.velmolab.example';

const common = {
  roots: ['<rootDir>/src', '<rootDir>/service', '<rootDir>/testing'],
  setupFilesAfterEnv: ['<rootDir>/testing/setup.ts'],
  moduleNameMapper: {
    // Every facility that has an in-memory variant is replaced by it.
    '^@/platform/(\\w+)$': ['<rootDir>/src/platform/$1.memory', '<rootDir>/src/platform/$1'],
    '^@/(.*)$': '<rootDir>/src/$1',
    '^@assets/(.*)$': '<rootDir>/assets/$1',
    '^@service/(.*)$': '<rootDir>/service/$1',
    '^@testing/(.*)$': '<rootDir>/testing/$1',
  },
};

module.exports = {
  testTimeout: 30_000,
  projects: [
    {
      ...common,
      displayName: 'rules',
      testEnvironment: 'node',
      testMatch: ['**/*.test.ts'],
      // Expo's Babel preset turns every read of a build setting into an import of this ES module.
      transformIgnorePatterns: ['/node_modules/(?!expo/virtual/)'],
    },
    {
      ...common,
      displayName: 'screens',
      preset: 'jest-expo/android',
      setupFilesAfterEnv: [...common.setupFilesAfterEnv, '<rootDir>/testing/usualPhone.ts'],
      testMatch: ['**/*.test.tsx'],
    },
  ],
};
