// npm run dev: the page of npm start and those for single parts, from the sources, which load one by one.
import { ensurePackages, projectFolder } from './install.mjs'

ensurePackages()
const { createServer } = await import('vite')
const { printAddresses } = await import('./print-addresses.mjs')
const server = await createServer({ root: projectFolder, server: { host: true } })
await server.listen()
printAddresses(server)
