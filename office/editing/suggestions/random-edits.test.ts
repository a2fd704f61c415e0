import { expect, it } from 'vitest'
import { createDraw, type Draw } from '#common/testing/seeded-draw.ts'
import { TrackingCommentStore } from '#office/model/comments/tracking-comment-store.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { iterateRanges } from '#office/model/tracking/tracking-ranges.ts'
import { documentJson, loadDocument } from '#office/schema/testing/document-of.ts'
import { ReplaceStep } from '../steps/replace-step.ts'
import { RevisionTransform } from '../transforms/revision-transform.ts'
import '../operations.ts'

/** `at` says where a place of the suggested document is in the one that is edited. */
type Edit = (tr: RevisionTransform, at: (pos: number) => number) => void

interface Place {
  readonly node: Node
  readonly pos: number
}

const paragraph = (text: string, textAlign?: string) => ({
  type: 'paragraph',
  attrs: textAlign ? { textAlign } : {},
  content: text ? [{ type: 'text', text }] : [],
})
const row = (...texts: readonly string[]) => ({
  type: 'table_row',
  content: texts.map(text => ({ type: 'table_cell', content: [paragraph(text)] })),
})
const table = {
  type: 'table',
  attrs: { colgroup: [{ width: 200 }, { width: 100 }] },
  content: [row('k', 'lm'), row('no', '')],
}
const texts = [paragraph('abc'), paragraph('de', 'center')]

function begin(tr: Pick<RevisionTransform, 'doc' | 'commentStore'>, isRevising = false) {
  const root = loadDocument(tr.doc.toJSON())
  const next = new RevisionTransform(
    root,
    TrackingCommentStore.fromJSON(tr.commentStore.toJSON(), root),
  )
  next.setUserInfo({ id: 1 })
  next.setTracking(true)
  next.setRevising(isRevising)
  return next
}

/** What people see of it. Who takes back a new column leaves no trace in the widths of the others. */
function describe(node: Node, hasWidths = false): string {
  if (node.isText) return node.textDescendants()
  const columns = ((hasWidths && node.attrs.colgroup) || []) as readonly {
    readonly width: number
  }[]
  const widths = columns.map(({ width }) => Math.round(width))
  const look = [node.attrs.textAlign, ...widths].filter(Boolean).join(' ')
  return `<${node.type.name} ${look}>${node
    .getContent()
    .map(child => describe(child, hasWidths))
    .join('')}`
}

/** Whatever isn't to go as a whole. */
function findPlaces({ doc, commentStore }: RevisionTransform): readonly Place[] {
  const gone = commentStore
    .getAllCommentValues()
    .filter(({ isDeletion, isOpened }) => isDeletion && isOpened)
    .flatMap(({ ranges }) => [...iterateRanges(ranges)])
  const places: Place[] = []
  const walk = (parent: Node, start: number) => {
    let pos = start
    for (const node of parent.getContent()) {
      const end = pos + node.nodeSize
      if (!node.isText && !gone.some(({ from, to }) => from <= pos && to >= end)) {
        places.push({ node, pos })
        walk(node, pos + 1)
      }
      pos = end
    }
  }
  const area = doc.queryChildOffset('edit_area', true)
  walk(doc.resolve(area).self!, area + 1)
  return places
}

function pickFrom(places: readonly Place[], draw: Draw, name: string): Place {
  const found = places.filter(({ node }) => node.type.name === name)
  return found[draw(found.length)]!
}

function drawTextEdit(tr: RevisionTransform, draw: Draw): Edit {
  const { node, pos } = pickFrom(findPlaces(tr), draw, 'paragraph')
  const caret = pos + 1 + draw(node.getContentSize() + 1)
  const end = caret + draw(pos + node.nodeSize - caret)
  const edits: readonly Edit[] = [
    (to, at) => to.step(new ReplaceStep(at(caret), at(caret), Slice.from(to.schema.text('X')))),
    (to, at) => to.split(at(caret)),
    (to, at) => caret < end && to.step(new ReplaceStep(at(caret), at(end))),
  ]
  return edits[draw(edits.length)]!
}

function drawTableEdit(tr: RevisionTransform, draw: Draw): Edit {
  const { pos } = pickFrom(findPlaces(tr), draw, 'table_cell')
  const $cell = tr.doc.resolve(pos)
  const tablePos = $cell.before($cell.depth - 1)
  const rowPos = $cell.before()
  const edits: readonly Edit[] = [
    (to, at) => {
      const row = to.doc.resolve(at(rowPos)).index()
      to.insertTableRow(at(tablePos), row, row)
    },
    (to, at) => {
      const column = to.doc.resolve(at(pos)).index()
      to.insertTableCol(at(tablePos), column, column)
    },
    (to, at) => to.removeTableRow(at(tablePos), to.doc.resolve(at(rowPos)).index(), 1),
    (to, at) => to.removeTableCol(at(tablePos), to.doc.resolve(at(pos)).index(), 1),
    drawTextEdit(tr, draw),
  ]
  return edits[draw(edits.length)]!
}

it.each([
  ['texts', texts, drawTextEdit],
  ['tables', [...texts, table], drawTableEdit],
] as const)(
  'suggested edits of %s come to the edits when accepted, and to nothing when rejected',
  (_, blocks, drawEdit) => {
    const root = loadDocument(documentJson(blocks))
    for (let seed = 1; seed <= 60; seed++) {
      const draw = createDraw(seed * 7919)
      let suggested = new RevisionTransform(root, TrackingCommentStore.fromJSON([], root))
      for (let count = 0; count < 6; count++) {
        const edit = drawEdit(suggested, draw)
        const accepted = begin(suggested).acceptAllSuggestions()
        const direct = begin(accepted)
        try {
          edit(direct, pos => accepted.map(pos))
        } catch {
          // A table keeps its last row and its last column.
          continue
        }
        suggested = begin(suggested, true)
        edit(suggested, pos => pos)
        const accepts = begin(suggested).acceptAllSuggestions()
        expect(describe(accepts.doc), `seed ${seed}, accepted`).toBe(describe(direct.doc))
        const rejects = begin(suggested).rejectAllSuggestions()
        expect(describe(rejects.doc, true), `seed ${seed}, rejected`).toBe(describe(root, true))
      }
    }
  },
)
