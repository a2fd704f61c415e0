import { readdir, readFile } from 'node:fs/promises'
import { join, parse, resolve } from 'node:path'
// Vite bundles its configuration, and this file with it: Node alone may not read TypeScript.
import { renderHelpPage } from '../pages/data/help-page.ts'

const FOLDER = resolve(import.meta.dirname, '../pages/data')
const SHARED_FILES = ['help.css', 'script/toggle.js']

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
    // Vite itself serves the files that the pages share.
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const folder = /^\/pages\/data\/(\w+)\/(index\.html)?(\?|$)/.exec(request.url)?.[1]
        if (!folder) return next()
        const send = pages => {
          if (!pages.has(folder)) return next()
          response.setHeader('Content-Type', 'text/html; charset=utf-8')
          response.end(pages.get(folder))
        }
        renderPages(meetingsArticle).then(send).catch(next)
      })
    },
    async generateBundle() {
      const emit = (name, source) =>
        this.emitFile({ type: 'asset', fileName: `pages/data/${name}`, source })
      for (const name of SHARED_FILES) emit(name, await readFile(join(FOLDER, name), 'utf8'))
      for (const [folder, page] of await renderPages(meetingsArticle)) {
        emit(`${folder}/index.html`, page)
      }
    },
  }
}

/** Every language's page, by the name of its folder. */
async function renderPages(meetingsArticle) {
  const pages = new Map()
  for (const file of await readdir(join(FOLDER, 'texts'))) {
    const text = await readFile(join(FOLDER, 'texts', file), 'utf8')
    const folder = parse(file).name
    const language = folder.replace('_', '-')
    pages.set(folder, renderHelpPage(text, { language, meetingsArticle }))
  }
  // Hong Kong and Taiwan read the same page.
  pages.set('zh_TW', pages.get('zh_HK'))
  return pages
}
