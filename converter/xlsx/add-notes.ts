import type { BuiltPackage } from '../container/built-package.ts'
import { makeElement } from '../xml/make-element.ts'

interface Note {
  /** the cell's label */
  readonly ref: string
  readonly text: string
}

/** Adds the notes of a sheet that comes from a file of another kind. */
export function addNotes(file: BuiltPackage, sheetPart: string, notes: readonly Note[]): void {
  if (notes.length === 0) return
  const comments = notes.map(({ ref, text }) => {
    const content = makeElement('s:text', {}, [makeElement('s:t', {}, [text])])
    return makeElement('s:comment', { ref }, [content])
  })
  const target = sheetPart.replace('worksheets/sheet', 'comments')
  file.add(target, makeElement('s:comments', {}, [makeElement('s:commentList', {}, comments)]))
  file.relate(sheetPart, { type: 'comments', target, external: false })
}
