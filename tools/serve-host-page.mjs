import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { build, preview } from 'vite'
import { projectFolder } from './install.mjs'

/** The strictest that the viewer works with. README has it for those who ship the viewer. */
export const contentPolicy =
  "default-src 'self'; script-src 'self' 'wasm-unsafe-eval'; img-src 'self' data: blob:; style-src 'self' 'unsafe-inline'; font-src 'self' data: blob:; connect-src 'self' blob: data:; worker-src 'self' blob:"

/**
 * Builds and serves the viewer, as it is shipped, and the page that stands in for the host app. They are
 * built apart: a script that both load would run in both. Gives Vite's server.
 */
export async function serveHostPage() {
  // Not dist/, which is shipped.
  const outDir = join(projectFolder, '.vite/start')
  const shared = { root: projectFolder, logLevel: 'warn' }
  await build({ ...shared, build: { outDir, emptyOutDir: true, reportCompressedSize: false } })
  const input = { host: join(projectFolder, 'host/index.html') }
  await build({
    ...shared,
    configFile: false,
    base: './',
    build: { outDir, emptyOutDir: false, assetsInlineLimit: 0, rollupOptions: { input } },
  })
  const headers = { 'Content-Security-Policy': contentPolicy }
  return preview({
    root: projectFolder,
    plugins: [keepAssets(outDir)],
    build: { outDir },
    preview: { host: true, headers },
  })
}

/** Has browsers keep files with a hash in their names. README recommends it to those who ship the viewer. */
function keepAssets(folder) {
  return {
    name: 'keep-assets',
    configurePreviewServer({ middlewares }) {
      middlewares.use((request, response, next) => {
        const [path] = request.url.split('?')
        // Where a file is missing, Vite answers with the page.
        if (/^\/assets\/[\w.-]+$/.test(path) && existsSync(join(folder, path))) {
          response.setHeader('Cache-Control', 'public, max-age=31536000, immutable')
        }
        next()
      })
    },
  }
}
