/*
 * Checks the way of a list marker from a drawn paragraph into its lines. Extracting takes the
 * siblings of the text's element out of the DOM, finds the room of each marker and pads it to fill
 * that; applying then puts them into the first and the last line. The tests of room replace the
 * measuring with a number read from the marker's own text, so that paddings can be worked out
 * exactly. The last two measure real letters instead, and the final one needs its element in the
 * page.
 */
import { expect, it, onTestFinished } from 'vitest'
import '#common/fonts/all-letters.ts'
import { normalizeLineBoxMetrics } from '#common/text/lines/line-box-metrics.ts'
import { paragraph, testDocument } from '#office/model/testing/test-schema.ts'
import { LineDecorator, type LineDecoratorOptions } from './line-decorator.ts'

const node = testDocument(paragraph('item')).child(0)

/** A drawn paragraph with what stands before and after its text. */
function drawn(prefix: string, suffix = ''): Element {
  const element = document.createElement('div')
  // The siblings of the marked span are what the decorator takes for prefix and suffix.
  element.innerHTML = `${prefix}<span pm-container="true">text</span>${suffix}`
  return element
}

/**
 * The nesting matters: the outer element inside the item gets the padding, the inner one holds the
 * letters that are measured.
 */
const marker = (text: string) =>
  `<span class="orli-o-doc-pm-list-item"><b><i>${text}</i></b></span>`

/** Finds every marker as wide as its text says. */
class StatedWidths extends LineDecorator {
  override measureListMetrics(_node: unknown, { textContent }: Element) {
    return normalizeLineBoxMetrics({ width: Number(textContent) })
  }
}

// A marker of 35 in a room of 30 gets one quarter more, 37.5, which ends up as 38 and leaves a gap
// of 3. The right-aligned one needs 20 + 15 = 35, so 5 of it stick out to the left of the 30.
it.each<[string, number, LineDecoratorOptions, [left: number, right: number, gap: string]]>([
  ['the room of the indent', 12, { getListBaseIndent: () => 30 }, [0, 30, '18px']],
  ['more in quarters of it', 35, { getListBaseIndent: () => 30 }, [0, 38, '3px']],
  ['whole px without an indent', 12.5, {}, [0, 13, '0.5px']],
  [
    'the room left of the text, when it is right-aligned',
    20,
    { getListBaseIndent: () => 30, getListRightSpace: () => 15, isListAlignRight: () => true },
    [5, 30, '15px'],
  ],
])('gives a marker %s', (_room, width, options, [left, right, gap]) => {
  const element = drawn(`<span>${marker(String(width))}</span>`)
  const { prefix } = new StatedWidths(options).extractLineDecoration(node, element)
  expect(prefix).toMatchObject({
    textBoxLeft: left,
    textBoxRight: right,
    metrics: { width: left + right },
    customData: { list_item_width: width, list_item_padding: Number.parseFloat(gap) },
  })
  expect(prefix!.dom!.style.marginInlineStart).toBe(left ? `-${left}px` : '')
  expect(prefix!.dom!.querySelector('b')!.style.paddingInlineEnd).toBe(gap)
  // The marker has left the paragraph, and only the text remains.
  expect(element.textContent).toBe('text')
})

// The shift is taken out of the gap: 6 before the marker, 12 for it and 12 behind it still make
// 30.
it('has a marker begin nearer to the text, which keeps its place', () => {
  const decorator = new StatedWidths({ getListBaseIndent: () => 30, getListShift: () => 6 })
  const { prefix } = decorator.extractLineDecoration(node, drawn(`<span>${marker('12')}</span>`))
  const { paddingInlineStart, paddingInlineEnd } = prefix!.dom!.querySelector('b')!.style
  expect([prefix!.textBoxRight, paddingInlineStart, paddingInlineEnd]).toEqual([30, '6px', '12px'])
})

// The room is found for 36 alone, which gives 38. With the shift the marker takes 40, and as a
// padding can't be negative, the 2 too many become a negative margin.
it('lets a marker that fills its room begin as near', () => {
  const decorator = new StatedWidths({ getListBaseIndent: () => 30, getListShift: () => 4 })
  const { prefix } = decorator.extractLineDecoration(node, drawn(`<span>${marker('36')}</span>`))
  const { paddingInlineStart, marginInlineEnd } = prefix!.dom!.querySelector('b')!.style
  expect([prefix!.textBoxRight, paddingInlineStart, marginInlineEnd]).toEqual([38, '4px', '-2px'])
})

// The gap of 30 - 12 goes to the colored element itself, since padding on its parent would stay
// without the color.
it('has the ground of a marker go on up to the text', () => {
  const colored = marker('12').replace('<i>', '<i style="background-color: gold">')
  const element = drawn(`<span>${colored}</span>`)
  const decorator = new StatedWidths({ getListBaseIndent: () => 30 })
  const { prefix } = decorator.extractLineDecoration(node, element)
  expect(prefix!.dom!.querySelector('i')!.style.paddingInlineEnd).toBe('18px')
})

// The rooms add up, 30 + 38, and not the bare widths.
it('places several markers side by side', () => {
  const decorator = new StatedWidths({ getListBaseIndent: () => 30 })
  const element = drawn(`<span>${marker('12')}${marker('35')}</span>`)
  const { prefix, suffix } = decorator.extractLineDecoration(node, element)
  expect(prefix).toMatchObject({ textBoxLeft: 0, textBoxRight: 68, metrics: { width: 68 } })
  expect(suffix).toBeUndefined()
})

it('puts the prefix into the first line and the suffix into the last', () => {
  const decorator = new LineDecorator()
  const decorations = decorator.extractLineDecoration(node, drawn('<i>before</i>', '<b>after</b>'))
  const lines = ['one', 'two', 'three'].map(text => drawn('', '').appendChild(lineOf(text)))
  decorator.applyLineDecoration(lines, decorations)
  expect(lines.map(line => line.textContent)).toEqual(['beforeone', 'two', 'threeafter'])
})

/**
 * The inner div is needed, as a decoration is put into the parent of the marked span, beside it.
 */
function lineOf(text: string): Element {
  const line = document.createElement('div')
  line.innerHTML = `<div><span pm-container="true">${text}</span></div>`
  return line
}

it('makes room for every font of a marker', () => {
  const style = { fontSize: 20, fontFamily: 'Arial', lineHeight: 1 }
  const decorator = new LineDecorator({ getListDrawingStyle: () => style })
  const measure = (html: string) => {
    const text = document.createElement('span')
    text.innerHTML = html
    return decorator.measureListMetrics(node, text)
  }
  const bullet = '<b style="font-size: 40px">●</b>'
  const both = measure(`(1)${bullet}`)
  expect(both.width).toBeCloseTo(measure('(1)').width + measure(bullet).width, 1)
  expect([measure('(1)').height, both.height]).toEqual([20, 40])
})

// Measuring also changes the letter spacing of the element, so it has to come before the width on
// the page is read. The difference between the fonts is shared by both letters, though they are
// separate items.
it('draws a number and the dot behind it as wide as in their font, which this machine lacks', () => {
  const style = { fontSize: 100, fontFamily: 'Comic Sans MS', lineHeight: 1 }
  const decorator = new LineDecorator({ getListDrawingStyle: () => style })
  const text = document.createElement('span')
  Object.assign(text.style, { font: '100px Comic Sans MS', fontKerning: 'none' })
  text.innerHTML = '1<span>.</span>'
  document.body.append(text)
  onTestFinished(() => text.remove())
  const { width } = decorator.measureListMetrics(node, text)
  expect(text.getBoundingClientRect().width).toBeCloseTo(width, 0)
})
