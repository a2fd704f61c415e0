// npm start: the built viewer, with the page that stands in for the host app.
import { ensurePackages } from './install.mjs'

ensurePackages()
const { serveHostPage } = await import('./serve-host-page.mjs')
const { printAddresses } = await import('./print-addresses.mjs')
console.log('Building the viewer…')
printAddresses(await serveHostPage())
