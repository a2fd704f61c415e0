/** Says where a server of Vite's has the page that stands in for the host app. */
export function printAddresses({ resolvedUrls: { local, network } }) {
  console.log('\n  Open a file in the viewer:\n')
  for (const address of [...local, ...network]) console.log(`  ${address}host/`)
  console.log('\n  Ctrl+C ends it.')
}
