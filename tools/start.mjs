// npm start: the local page that stands in for the host app.
import { ensurePackages, projectFolder } from './install.mjs'

ensurePackages()
const { createServer } = await import('vite')
const server = await createServer({ root: projectFolder, server: { host: true } })
await server.listen()
const { local, network } = server.resolvedUrls
console.log('\n  Open a file in the viewer:\n')
for (const address of [...local, ...network]) console.log(`  ${address}host/`)
console.log('\n  Ctrl+C ends it.')
