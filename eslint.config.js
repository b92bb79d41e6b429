/**
 * Puts together the lint rules from general to specific: Expo's set for all files, typed rules for
 * TypeScript, then import directions and limits for src, and finally exceptions for single files.
 * Where several blocks match a file, the later one's setting for a rule replaces the earlier
 * one's, so the order of blocks matters.
 */
const { defineConfig, globalIgnores } = require('eslint/config');
const expo = require('eslint-config-expo/flat');
const typescript = require('typescript-eslint');
const absentOnPhone = require('./lint/absentOnPhone');
/**
 * The zones are worked out while this loads, so a mistake in lint/areas.js stops the whole lint
 * run with an error.
 */
const directions = require('./lint/importZones');

/**
 * Tests in src keep the import directions but may also reach into service and testing, and may
 * call fetch.
 */
const TESTS = ['**/*.test.{ts,tsx}', '**/*.fixture.{ts,tsx}'];

// Options of one rule are not merged between blocks. That is why the stricter src block repeats
// the directions beside its own zone.
module.exports = defineConfig([
  globalIgnores([
    'dist',
    '.cache',
    '.expo',
    'android',
    'ios',
    'test-results',
    'expo-env.d.ts',
    '**/*.local.*',
  ]),
  expo,
  { settings: { 'import/resolver': { typescript: true } } },
  {
    // The compiler checks these, and much faster.
    rules: Object.fromEntries(
      ['namespace', 'named', 'default', 'export', 'no-named-as-default', 'no-named-as-default-member'].map(
        (rule) => [`import/${rule}`, 'off'],
      ),
    ),
  },
  {
    files: ['**/*.js'],
    languageOptions: { globals: { __dirname: 'readonly' } },
  },
  {
    files: ['**/*.{ts,tsx}'],
    languageOptions: { parser: typescript.parser, parserOptions: { projectService: true } },
    rules: {
      '@typescript-eslint/consistent-type-imports': ['error', { disallowTypeAnnotations: false }],
      '@typescript-eslint/no-explicit-any': 'error',
      '@typescript-eslint/no-floating-promises': 'error',
    },
  },
  {
    files: ['src/**'],
    rules: { 'import/no-restricted-paths': ['error', { zones: directions }] },
  },
  {
    files: ['src/**'],
    ignores: TESTS,
    rules: {
      'import/no-restricted-paths': [
        'error',
        {
          zones: [
            ...directions,
            { target: './src', from: ['./service', './testing'], message: 'This must not reach a build.' },
          ],
        },
      ],
      ...absentOnPhone,
      '@typescript-eslint/no-non-null-assertion': 'error',
      'no-console': 'error',
      'no-restricted-globals': [
        'error',
        { name: 'fetch', message: 'Use requestJson: it has the deadlines and the checks.' },
      ],
    },
  },
  {
    files: ['src/lib/**'],
    rules: {
      'no-restricted-imports': [
        'error',
        { patterns: [{ regex: '^(react|expo|@expo)', message: 'lib knows no React and no phone.' }] },
      ],
    },
  },
  { files: ['src/lib/log.ts'], rules: { 'no-console': 'off' } },
  { files: ['src/platform/http.ts'], rules: { 'no-restricted-globals': 'off' } },
]);
