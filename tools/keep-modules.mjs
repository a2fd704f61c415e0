const sourceMap = '\n//# sourceMappingURL=data:'

/** Vitest asks for a test file, and for what prepares it, by another address each time. */
const fileVersion = /[?&]browserv=\d+$/

/** whether Vitest ends after one run, by its command or its flag; otherwise it watches the modules for changes */
const isOnlyRun = process.argv.some(word => word === 'run' || word === '--run')

/**
 * Has the server and the browser keep the modules of a test run: every page asks for the same ones. The browser gets them
 * without their source maps, which are longer than they are: the server itself reads the stacks of errors. Not in watch mode,
 * where modules change.
 */
export function keepModules() {
  return {
    name: 'keep-modules',
    // before Vitest, which has browsers ask for packages again and again, as tests may replace them
    enforce: 'pre',
    configureServer({ middlewares }) {
      if (!process.env.VITEST || !isOnlyRun) return
      const modules = new Map()
      middlewares.use((request, response, next) => {
        const address = request.url.replace(fileVersion, '')
        const setHeader = response.setHeader.bind(response)
        const end = response.end.bind(response)
        const send = code => {
          setHeader('Content-Type', 'text/javascript')
          setHeader('Cache-Control', 'max-age=3600, immutable')
          end(code)
        }
        const module = modules.get(address)
        if (module !== undefined) return send(module)
        response.end = (content, ...rest) => {
          if (typeof content !== 'string' || !isModule(response)) return end(content, ...rest)
          // as bytes: a part of the text would keep the whole of it
          const code = Buffer.from(withoutSourceMap(content))
          modules.set(address, code)
          return send(code)
        }
        next()
      })
    },
  }
}

function isModule(response) {
  return response.statusCode === 200 && response.getHeader('Content-Type') === 'text/javascript'
}

function withoutSourceMap(code) {
  const at = code.lastIndexOf(sourceMap)
  return at === -1 ? code : code.slice(0, at)
}
