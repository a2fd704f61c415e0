import { expect, it } from 'vitest'
import { createRemainderDraw, type Draw } from '#common/testing/seeded-draw.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { documentJson, loadDocument } from '#office/schema/testing/document-of.ts'
import { openView } from '#office/view/testing/test-view.ts'
import { pagePlugins, paragraph, table, textsOf } from './testing/paginated-view.ts'

const lines = (text: string, count: number) =>
  Array.from({ length: count }, (_, index) => `${text}.${index};`).join('\n')

/** With notes of pages that begin there or thereabouts, as they are in texts that were changed since. */
function blocksOf(id: string, random: Draw): NodeJson[] {
  const text = lines(id, 1 + random(12))
  const pageStarts = random(5) === 0 ? [random(2) * random(text.length)] : undefined
  const attrs = { paddingBottom: random(3) * 20, pageStarts, keepWithNext: random(6) === 0 }
  const kind = random(20)
  if (kind === 0) return [{ type: 'page_break' }]
  if (kind < 3) return [paragraph('')]
  if (kind < 5) {
    const rows = Array.from({ length: 1 + random(30) }, (_, row) => [id, `r${row}`])
    return [table(rows, 10 + random(40))]
  }
  if (kind > 7) return [paragraph(text, attrs)]
  const footnotes = [{ at: random(text.length), id }]
  const length = 1 + random(random(4) ? 5 : 60)
  return [
    paragraph(text, { ...attrs, footnotes }),
    paragraph(lines(`n${id}`, length), { footnote: id }),
  ]
}

it.each([8, 11, 45, 46, 65, 70, 81, 207, 408, 806])(
  'has the pages of a text that is drawn at once when it comes in slices (%i)',
  seed => {
    const random = createRemainderDraw(seed * 7919 + 1)
    const ids = Array.from({ length: 60 }, (_, index) => String(index))
    const json = documentJson(ids.flatMap(id => blocksOf(id, random)))
    const whole = openView({ doc: loadDocument(json), plugins: pagePlugins })
    whole.flush()
    const value = 10 + random(400)
    const plugins = pagePlugins.map(spec =>
      spec.getName() === 'draw'
        ? spec.config({ progressiveStopThreshold: { preset: 'size', value } })
        : spec,
    )
    const view = openView({ doc: loadDocument(json), plugins })
    view.ensureOperation().progressiveFlush = true
    while (view.hasOperation() || view.isFlushing()) view.flushProgressive()
    expect(textsOf(view)).toEqual(textsOf(whole))
  },
)
