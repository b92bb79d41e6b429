const { join } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// Escaped, every Cyrillic letter takes six bytes instead of two.
config.transformer.minifierConfig.output.ascii_only = false;

// Build settings are written into the cached code, so a build would otherwise get those of the one before it.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify(settings.sort());

// Builds come and go in there while Metro is watching.
config.resolver.blockList.push(/^\.cache([\\/]|$)/);

// What a component or a package imports is run when it is first used. What our plain .ts files import is run at once,
// as in the tests: stores register their clearing as they load, and none of that may depend on which function is called.
const isPlainSource = (path) => path.startsWith(join(__dirname, 'src')) && path.endsWith('.ts');
const inlineRequires = { blockList: new Proxy({}, { has: (_, path) => isPlainSource(path) }) };
const { getTransformOptions } = config.transformer;
config.transformer.getTransformOptions = async (...call) => {
  const options = await getTransformOptions(...call);
  return { ...options, transform: { ...options.transform, inlineRequires } };
};

// For a browser Expo gathers all that two lazy screens share in one script, and has the page load it at the start.
// The page gets only its address, and the first `import()` fetches it.
const serialize = config.serializer.customSerializer;
config.serializer.customSerializer = Object.assign(async (...call) => {
  const bundle = await serialize(...call);
  if (bundle.artifacts) postponeSharedScript(bundle.artifacts.filter(({ type }) => type === 'js'));
  return bundle;
}, serialize);

config.resolver.resolveRequest = (context, name, platform) =>
  platform === 'web' && name === config.transformer.asyncRequireModulePath
    ? { type: 'sourceFile', filePath: require.resolve('./entry/importLater.web.js') }
    : context.resolveRequest(context, name, platform);

function postponeSharedScript(scripts) {
  const named = (name) => scripts.find(({ filename }) => filename.includes(`/${name}-`));
  const [shared, runtime] = [named('__common'), named('__expo-metro-runtime')];
  if (!shared) return;

  // A script's name changes with its content, so that it can be cached for good.
  const [oldName, newName] = [runtime.filename, shared.filename.replace('__common', '__runtime')];
  runtime.filename = newName.replace(/\.js$/, oldName.slice(oldName.lastIndexOf('-')));
  runtime.source += `\nglobalThis.sharedScriptPath=${JSON.stringify(`/${shared.filename}`)};`;
  shared.metadata.isAsync = true;
  for (const { metadata } of scripts) {
    metadata.requires = metadata.requires.includes(oldName) ? [runtime.filename] : [];
  }
}

module.exports = config;
