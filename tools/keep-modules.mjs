const sourceMap = '\n//# sourceMappingURL=data:'

/**
 * Has the browser keep the modules of a test run: test files with a page of their own would ask the server again for the same
 * ones. It gets them without their source maps, which are longer than they are: the server itself reads the stacks of errors.
 * Not in watch mode, where modules change.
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
        const end = response.end.bind(response)
        response.end = (content, ...rest) =>
          end(typeof content === 'string' ? withoutSourceMap(content) : content, ...rest)
        next()
      })
    },
  }
}

function withoutSourceMap(code) {
  const at = code.lastIndexOf(sourceMap)
  return at === -1 ? code : code.slice(0, at)
}
