/**
 * Fails the build of a worker whose first script is imported by another of its files. WebKit runs such a script once
 * more: two copies then hear the same messages, and the one that never had the file may answer first.
 */
export function loneFirstScripts() {
  return {
    name: 'lone-first-scripts',
    generateBundle(_options, bundle) {
      const files = Object.values(bundle).filter(({ type }) => type === 'chunk')
      for (const { fileName } of files.filter(({ isEntry }) => isEntry)) {
        const importer = files.find(({ imports, dynamicImports }) =>
          [...imports, ...dynamicImports].includes(fileName),
        )
        if (!importer) continue
        this.error(
          `${importer.fileName} imports ${fileName}, the first script of a worker. Keep what they share in a file of its own (tools/build-chunks.mjs).`,
        )
      }
    },
  }
}
