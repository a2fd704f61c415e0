// npm start: the built viewer, with the page that stands in for the host app.
import { join } from 'node:path'
import { ensurePackages, projectFolder } from './install.mjs'

ensurePackages()
const { build, preview } = await import('vite')
const { printAddresses } = await import('./print-addresses.mjs')

// Not dist/, which is shipped.
const outDir = join(projectFolder, '.vite/start')
console.log('Building the viewer…')
await build({
  root: projectFolder,
  logLevel: 'warn',
  build: {
    outDir,
    emptyOutDir: true,
    reportCompressedSize: false,
    rollupOptions: { input: { host: join(projectFolder, 'host/index.html') } },
  },
})
printAddresses(await preview({ root: projectFolder, build: { outDir }, preview: { host: true } }))
