/*
 * Compares the lines that `layOutText` measures with those that the engine draws, for the same
 * random paragraphs on a page and in shapes of a slide. Both sides are written as text, one row
 * per line with its start, height and rounded width, so that a failure shows where they part. The
 * width to measure in is read from the drawn lines, so drawing comes first. The last cases check,
 * without a view, how list markers raise a line.
 */
import { beforeAll, expect, it } from 'vitest'
import { provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import { pagePlugins } from '#office/layout/pagination/testing/paginated-view.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import { presentationOf, shapeBox } from '#office/presentation/testing/presentation-of.ts'
import { openSlides } from '#office/presentation/viewer/testing/open-slides.ts'
import { documentJson, loadDocument } from '#office/schema/testing/document-of.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { openView } from '#office/view/testing/test-view.ts'
import type { NodeJson } from '../document-json.ts'
import { layOutText } from './lay-out-text.ts'
import { measuredScripts } from './measured-scripts.ts'
import { randomLists, randomParagraph } from './testing/random-paragraphs.ts'
import { engineLook, type UsualLook } from './usual-look.ts'

// Both have to be there before any test measures or draws, as the two sides must work with the
// same fonts and scripts.
beforeAll(async () => {
  await provideFittedFonts()
  await measuredScripts.load()
})

/**
 * Nodes without text, such as breaks and objects, take one place in the paragraph.
 */
const lengthOf = ({ text }: NodeJson) => text?.length ?? 1

/** The lines of a paragraph by where they begin, with their heights and widths, as measured without a page. */
function measure(paragraph: NodeJson, width: number, usual: UsualLook): string {
  const { content = [] } = paragraph
  const { lines } = layOutText([paragraph], width, { ...usual, lists: randomLists })
  const texts = lines.map(({ node, offset, height, width }) => {
    // `layOutText` gives node and offset, the engine one offset in the paragraph. With "abc", a
    // break and "de", a line that begins at node 2 starts at 3 + 1 = 4.
    const before = content.slice(0, node).reduce((sum, one) => sum + lengthOf(one), 0)
    return `${before + offset}: ${height} x ${Math.round(width)}`
  })
  return texts.join('\n')
}

/** The same as the engine draws them, and the room that they have. */
function readLines(page: ParentNode, place = ''): readonly [lines: string, width: number] {
  // `place` is put right before the class, so it needs a space at its end to mean lines further
  // inside.
  const found = page.querySelectorAll(`${place}.orli-o-doc-pm-line`)
  const lines = [...found].map(dom => new PmElement(dom))
  const texts = lines.map(line => {
    const [start, end] = line.getData('inline_range')!
    return `${line.getOffset()}: ${line.getContentHeight()} x ${Math.round(end - start)}`
  })
  // Needs at least one line: without any, reading the first one throws.
  return [texts.join('\n'), lines[0]!.getData('line_length')!]
}

const seeds = Array.from({ length: 150 }, (_, seed) => seed)

/** Half of all paragraphs have lines as high as their fonts make them. */
const boxes: readonly (AttrValues | undefined)[] = [
  undefined,
  { lineBox: { height: 19.53, baseline: 14.7, size: 11 } },
  undefined,
  { lineBox: { height: 24, baseline: 18.25, size: 14.5, isLeast: true } },
  undefined,
  { lineBox: { height: 9.4, baseline: 8 } },
]

itInTestFonts('measures lines as Word texts have them', () => {
  // Six entries in `boxes` share 150 seeds, 25 each: seed 7 gets the second one, seed 8 has none
  // and takes a `lineHeight`.
  for (const seed of seeds) {
    const { attrs, ...random } = randomParagraph(seed)
    // Taken out of the attributes so that a paragraph has either a `lineHeight` or a `lineBox`,
    // never both.
    const { lineHeight = 1.15, ...others } = attrs!
    const lines = boxes[seed % boxes.length] ?? { lineHeight }
    const paragraph = { ...random, attrs: { ...others, ...lines, hasScriptGaps: true } }
    const json = documentJson([paragraph])
    // The drawn document needs the lists that `measure` uses, or markers would differ between the
    // two sides.
    const content = json.content!.map(child =>
      child.type === 'edit_area' ? { ...child, attrs: { listMap: randomLists } } : child,
    )
    const view = openView({
      doc: loadDocument({ ...json, content }),
      plugins: pagePlugins,
      pluginConfigs: { line_breaker: { scripts: measuredScripts } },
    })
    view.flush()
    const [drawn, width] = readLines(view.content, '.orli-o-doc-pm-page-content-container ')
    expect(measure(paragraph, width, engineLook), `of seed ${seed}`).toBe(drawn)
    view.destroy()
  }
})

it('measures lines as slides have them', async () => {
  // Shapes without text get no lines.
  const paragraphs = seeds.map(randomParagraph).filter(({ content }) => content!.length > 0)
  const objects = paragraphs.map(paragraph => {
    const box = shapeBox({ left: 0, top: 0, width: 500, height: 300 }, {}, { listMap: randomLists })
    const [shape] = box.content!
    const [text] = shape!.content!
    return { ...box, content: [{ ...shape!, content: [{ ...text!, content: [paragraph] }] }] }
  })
  const { slides } = await openSlides({
    doc: presentationOf({ slide: { objects } }),
    pluginConfigs: { line_breaker: { scripts: measuredScripts } },
  })
  const boxes = slides[0]!.querySelectorAll('.orli-o-slide-shape-box')
  // All shapes stand on one slide, in the order of `paragraphs`, so the same index finds the box
  // of each.
  for (const [at, paragraph] of paragraphs.entries()) {
    const [drawn, width] = readLines(boxes[at]!)
    expect(measure(paragraph, width, engineLook), JSON.stringify(paragraph)).toBe(drawn)
  }
})

// The marker has size 22, twice the 11 that the line box of 20 px is meant for. A number thus
// needs 20 * 22 / 11 = 40 px. A bullet leaves the line at 20, unless `markerRise` adds its 3.
it.each([
  ['large numbers', 'decimal', {}, 40],
  ['no large bullets', 'bullet_●', {}, 20],
  ['bullets that are said to', 'bullet_●', { markerRise: 3 }, 23],
])('makes lines higher by %s', (_case, format, more, height) => {
  const paragraph: NodeJson = {
    type: 'paragraph',
    attrs: {
      listId: 'a',
      listLevel: 0,
      listMarks: [{ _: 'font_size', value: 22 }],
      lineBox: { height: 20, baseline: 15, size: 11 },
      ...more,
    },
    content: [{ type: 'text', text: 'item', marks: [{ _: 'font_size', value: 11 }] }],
  }
  const lists = { a: { configs: [{ format, text: '%1' }] } }
  const { lines } = layOutText([paragraph], 300, { ...engineLook, lists })
  // The list also checks that the text stays on a single line.
  expect(lines.map(line => line.height)).toEqual([height])
})
