/** The oldest browsers that the viewer works in, as the bundler names them, and README does with a blank. */
export const oldestBrowsers = ['chrome103', 'safari16.4']
