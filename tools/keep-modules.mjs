/**
 * Has the browser keep the modules of a test run: each test file has a page of its own, and all would ask the server
 * again for the same ones. Not in watch mode, where they change.
 */
export function keepModules() {
  return {
    name: 'keep-modules',
    configureServer({ config, middlewares }) {
      if (!process.env.VITEST || config.server.watch !== null) return
      middlewares.use((_request, response, next) => {
        const setHeader = response.setHeader.bind(response)
        response.setHeader = (name, value) =>
          setHeader(name, value === 'no-cache' ? 'max-age=3600, immutable' : value)
        next()
      })
    },
  }
}
