import { pdfLibraryChanges } from './pdf-library-changes.mjs'

/*
 * The PDF library comes in three large files that share nothing but the global object, so the bundler has to
 * keep all that is in them. Joined by imports, and without what the viewer never comes to, half of what the
 * page loads goes, and a sixth of the worker.
 */

/**
 * As the library's build marks its parts: editors of notes (so every `PDFViewer` has to be without them),
 * saving of chosen pages, and forms in XML with their fonts. Notes may be written in the XHTML of such forms.
 */
const unusedParts = {
  'build/pdf.mjs': /^;\/\/ \.\/src\/display\/editor\//,
  'build/pdf.worker.mjs':
    /^;\/\/ \.\/src\/core\/(?:editor\/pdf_editor|xfa\/(?:bind|config|connection_set|data|datasets|locale_set|signature|stylesheet|template|xdp)|xfa_fonts|(?:calibri|helvetica|myriadpro|segoeui)_factors|liberationsans_widths)\.js/,
}

export function trimPdfLibrary() {
  return {
    name: 'trim-pdf-library',
    transform: {
      filter: { id: /\/pdfjs-dist\/(?:build|web)\/[\w.]+\.mjs/ },
      handler(code, id) {
        const [, file] = /\/pdfjs-dist\/([\w./]+)/.exec(id)
        // Without a source map, which is six times as large as the code.
        return { code: emptyParts(change(code, file), file), map: { mappings: '' } }
      },
    },
  }
}

/** Whoever updates the library learns here which changes no longer fit. */
function change(code, file) {
  const unfit = new Map()
  let changed = code
  for (const one of pdfLibraryChanges[file] ?? []) {
    for (const [before, after] of one.edits) {
      const result = changed.replace(before, after)
      if (result === changed || !isClear(before, changed))
        unfit.set(one, [...(unfit.get(one) ?? []), before])
      changed = result
    }
  }
  if (unfit.size === 0) return changed
  const reports = Array.from(unfit, ([{ why, where, shownBy }, missing]) =>
    [
      why,
      `Where: ${where}`,
      `Shown by: ${shownBy}`,
      'Not there, or more than once:',
      ...missing,
    ].join('\n'),
  )
  throw new Error(
    `Changes that no longer fit the PDF library's ${file} (tools/pdf-library-changes.mjs says what to do):\n\n${reports.join('\n\n')}`,
  )
}

/** Whether what an edit names is there once. A pattern for all places (`g`) may be there more often. */
function isClear(before, code) {
  if (typeof before === 'string') return code.indexOf(before) === code.lastIndexOf(before)
  return before.global || [...code.matchAll(new RegExp(before, `${before.flags}g`))].length === 1
}

/** Replaces the unused parts by empty classes of the same names, as other parts still name them, as in `instanceof`. */
function emptyParts(code, file) {
  const marks = unusedParts[file]
  if (!marks) return code
  const parts = code.split(/^(?=;\/\/ \.\/)/m)
  const isUnused = part => marks.test(part)
  if (!parts.some(isUnused)) throw new Error(`The PDF library's ${file} has no part like ${marks}`)
  return parts.map(part => (isUnused(part) ? emptyClasses(part) : part)).join('')
}

function emptyClasses(part) {
  const names = part.matchAll(/^(?:class|const|function|let|var) (\w+)/gm)
  return Array.from(names, ([, name]) => `class ${name} {}\n`).join('')
}
