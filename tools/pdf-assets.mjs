import { createReadStream } from 'node:fs'
import { readdir, readFile } from 'node:fs/promises'
import { join, resolve } from 'node:path'
import { readBrotliWords } from './brotli-words.mjs'
import { mediaTypeOf } from './media-types.mjs'

const PACKAGE = resolve(import.meta.dirname, '../node_modules/pdfjs-dist')

/** What the PDF library fetches at run time, by the folder under which the viewer page finds it. */
const FOLDERS = {
  'pdf/cmaps': 'cmaps',
  'pdf/fonts': 'standard_fonts',
  'pdf/images': 'web/images',
  'pdf/wasm': 'wasm',
}

/** The dictionary of the Brotli decoder, which the build takes out of the library's code (tools/pdf-library-changes.mjs) */
const BROTLI_WORDS = 'pdf/wasm/brotli-words.txt'
const readWords = () => readBrotliWords(join(PACKAGE, 'build/pdf.worker.mjs'))

/** Serves the PDF library's data files beside the viewer page, and adds them to the build. */
export function pdfAssets() {
  return {
    name: 'pdf-assets',
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const [path] = request.url.split('?')
        if (path === `/${BROTLI_WORDS}`) {
          readWords().then(words => response.end(words), next)
          return
        }
        const folder = Object.keys(FOLDERS).find(folder => path.startsWith(`/${folder}/`))
        if (!folder) return next()
        const name = path.slice(folder.length + 2)
        if (!/^[\w.-]+$/.test(name)) return next()
        const type = mediaTypeOf(name)
        if (type) response.setHeader('Content-Type', type)
        createReadStream(join(PACKAGE, FOLDERS[folder], name))
          .on('error', next)
          .pipe(response)
      })
    },
    async generateBundle() {
      this.emitFile({ type: 'asset', fileName: BROTLI_WORDS, source: await readWords() })
      for (const [folder, source] of Object.entries(FOLDERS)) {
        for (const name of await readdir(join(PACKAGE, source))) {
          this.emitFile({
            type: 'asset',
            fileName: `${folder}/${name}`,
            source: await readFile(join(PACKAGE, source, name)),
          })
        }
      }
    },
  }
}
