module.exports = (api) => {
  // React Compiler skips a component that it can't compile, which then renders more often than necessary. Builds fail
  // with the component's name instead. The development server goes on, so that an unfinished component can be tried.
  const isDev = api.caller((caller) => caller?.isDev);
  const panicThreshold = isDev ? 'none' : 'all_errors';
  return { presets: [['babel-preset-expo', { 'react-compiler': { panicThreshold } }]] };
};
