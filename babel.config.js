const PRESET = 'babel-preset-expo';

module.exports = (api) => ({
  presets: [PRESET],
  // Tests restart the app by importing its modules afresh, which needs import() to go through Jest's registry.
  plugins: api.env('test') ? ['dynamic-import-node'] : [],
  // A browser would otherwise run this package's every component, and write its styles, before it draws anything.
  overrides: [
    {
      test: (file) => /[\\/]react-native-web[\\/]dist[\\/]/.test(file),
      presets: [[PRESET, { disableImportExportTransform: false, lazyImports: () => true }]],
    },
  ],
});
