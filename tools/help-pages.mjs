import { readdir, readFile } from 'node:fs/promises'
import { extname, join, parse, resolve } from 'node:path'
import { renderHelpPage } from '../pages/data/help-page.ts'

const FOLDER = resolve(import.meta.dirname, '../pages/data')
const ADDRESS = '/pages/data/'
const SHARED_FILES = ['help.css', 'script/toggle.js']
const TYPES = {
  '.css': 'text/css',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
}

/**
 * Serves the app's help, one page per language, and adds it to the build.
 *
 * VITE_KNOWLEDGE_BASE is the address of the article about meetings.
 */
export function helpPages() {
  let meetingsArticle
  return {
    name: 'help-pages',
    configResolved(config) {
      meetingsArticle = config.env.VITE_KNOWLEDGE_BASE
    },
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const [path] = request.url.split('?')
        if (!path.startsWith(ADDRESS)) return next()
        const name = path.slice(ADDRESS.length).replace(/\/$/, '/index.html')
        const send = files => {
          if (!files.has(name)) return next()
          response.setHeader('Content-Type', TYPES[extname(name)])
          response.end(files.get(name))
        }
        helpFiles(meetingsArticle).then(send).catch(next)
      })
    },
    async generateBundle() {
      for (const [name, source] of await helpFiles(meetingsArticle)) {
        this.emitFile({ type: 'asset', fileName: `pages/data/${name}`, source })
      }
    },
  }
}

/** The text of every file of the help, by its path in the help's folder. */
async function helpFiles(meetingsArticle) {
  const files = new Map()
  for (const name of SHARED_FILES) files.set(name, await readFile(join(FOLDER, name), 'utf8'))
  for (const file of await readdir(join(FOLDER, 'texts'))) {
    const text = await readFile(join(FOLDER, 'texts', file), 'utf8')
    const folder = parse(file).name
    const language = folder.replace('_', '-')
    files.set(`${folder}/index.html`, renderHelpPage(text, { language, meetingsArticle }))
  }
  // Hong Kong and Taiwan read the same page.
  files.set('zh_TW/index.html', files.get('zh_HK/index.html'))
  return files
}
