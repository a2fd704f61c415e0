/*
 * These tests exercise `PmElement` handles on elements rendered from small specs, without an
 * editor or a full page layout. The cases go from reading kind, size and offset off attributes,
 * through walking children and segments, to the heights that layout computes for rows and tables.
 * Segment links, nodes and heights aren't part of a spec, so the tests set them through handles
 * before they check anything that depends on them.
 */
import { describe, expect, it } from 'vitest'
import type { Node } from '#office/model/nodes/node.ts'
import { renderDomSpec } from '#office/model/rendering/render-dom-spec.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'
import { documentOf, table } from '#office/model/testing/test-tables.ts'
import { PmElement } from './pm-element.ts'

const handleOf = (spec: RenderSpec) => new PmElement(renderDomSpec(spec) as Element)
const line = 'orli-o-doc-pm-line'

// Size is read whatever the kind of element: the line has size 4 yet stands for no node. An
// unreadable size such as `x` counts as none, so the getter falls back to 0.
it.each([
  [{ 'pm-size': '12', 'pm-offset': '3' }, true, 12, 3],
  [{ 'pm-size': 'x' }, false, 0, 0],
  [{ 'pm-size': '4', class: line }, false, 4, 0],
] as const)('tells from %j whether an element stands for a node', (attrs, isNode, size, offset) => {
  const handle = handleOf(['div', attrs])
  expect([handle.isNodeElement(), handle.getSize(), handle.getOffset()]).toEqual([
    isNode,
    size,
    offset,
  ])
})

it('walks children, passing over what is no part of the document', () => {
  const child = (offset: number) => ['p', { 'pm-size': 2, 'pm-offset': offset }] as const
  // The `i` elements carry no `pm-size`, so walks over the children must skip them both at the
  // start and between paragraphs.
  const parent = handleOf([
    'div',
    { 'pm-size': 8 },
    ['div', { 'pm-container': 'true' }, ['i'], child(0), ['i'], child(2), child(4)],
  ])
  expect(parent.childCount()).toBe(3)
  const [first, second, third] = parent.childContainer()!.querySelectorAll('p')
  expect([parent.firstChild(), parent.child(1), parent.lastChild()]).toEqual([first, second, third])
  expect(PmElement.fly(third!)!.sibling(-2)).toBe(first)
  // The sibling before the first paragraph is an `i`, so the search climbs past it and past the
  // container to the parent.
  expect(PmElement.adapt(first!.previousSibling)!.dom).toBe(parent.dom)
  // The first child covers 0 to 2, and its end belongs to the next child unless the bias is
  // negative. The last one ends at 4 + 2 = 6, so offset 6 finds nothing without `bound`.
  expect(parent.elementInfoAtOffset(2)).toEqual({ dom: second, offset: 2, size: 2, index: 1 })
  expect(parent.elementInfoAtOffset(2, { bias: -1 })?.dom).toBe(first)
  expect(parent.elementInfoAtOffset(6)).toBeUndefined()
  expect(parent.elementInfoAtOffset(6, { bound: true })?.dom).toBe(third)
  // Removing the visited child must not end the walk early, so the next sibling has to be known
  // before the callback runs.
  parent.forEach(element => {
    element.remove()
  })
  expect(parent.childCount()).toBe(0)
})

describe('a node on two pages', () => {
  /** Two pages; the second paragraph goes on on the second one. */
  function openPages() {
    const page = (...children: RenderSpec[]) =>
      [
        'div',
        { class: 'orli-o-doc-pm-page' },
        ['div', { 'pm-container': 'true' }, ...children],
      ] as const
    // Both pieces of the cut paragraph carry the size and offset of the whole node, 5 and 2, not
    // those of their own part.
    const area = handleOf([
      'div',
      { 'pm-size': 9, 'pm-container': 'true' },
      page(['p', { 'pm-size': 2 }], ['p', { 'pm-size': 5, 'pm-offset': 2 }]),
      page(['p', { 'pm-size': 5, 'pm-offset': 2 }, ['b']]),
    ])
    const [first, second] = area.dom.children
    const paragraphs = [...area.dom.querySelectorAll('p')]
    // Pages and paragraphs form separate chains, and each has to be linked for itself.
    new PmElement(first!).insertNextSegment(second!)
    new PmElement(paragraphs[1]!).insertNextSegment(paragraphs[2]!)
    return { area, paragraphs }
  }

  it('is met once among the children, and as a whole by its segments', () => {
    const { area, paragraphs } = openPages()
    const met: Element[] = []
    area.forEachElement(element => met.push(element))
    expect(met).toEqual(paragraphs.slice(0, 2))
    const continued = new PmElement(paragraphs[2]!)
    expect(continued.getAllSegments()).toEqual(paragraphs.slice(1))
    const inner = paragraphs[2]!.firstElementChild!
    expect(new PmElement(paragraphs[1]!).getContainingSegment(inner)).toBe(paragraphs[2])
    // Called on the second segment, this must reach the first one too, since the walk starts at
    // the head of the chain.
    continued.syncOffset(7)
    expect(paragraphs[1]!.getAttribute('pm-offset')).toBe('7')
  })

  it('goes with all of its segments', () => {
    const { area, paragraphs } = openPages()
    // Starting from the later segment still takes out both, and leaves only the uncut paragraph.
    new PmElement(paragraphs[2]!).removeAll()
    expect(area.dom.querySelectorAll('p')).toHaveLength(1)
    expect(new PmElement(paragraphs[1]!).getNextSegment()).toBeUndefined()
  })
})

describe('a cell over two rows', () => {
  function linked(spec: RenderSpec, node: Node, height = 0): PmElement {
    const handle = handleOf(spec)
    handle.setSize(node.nodeSize)
    handle.setNode(node)
    handle._setContentHeight(height)
    return handle
  }

  /** Beside it stands one cell of each height. */
  function drawTable(heights: readonly number[], spanned: number): PmElement {
    const cells = heights.map((_, row) => [row === 0 ? '' : { coveredBy: [0, 0] }, ''])
    const node = documentOf(table(...cells)).child(0)
    const drawn = linked(['table', { 'pm-container': 'true' }], node)
    // Rows are sized before the table, which carries the needs of merged cells from the row
    // heights already noted.
    for (const [index, height] of heights.entries()) {
      const row = linked(['tr', { 'pm-container': 'true' }], node.child(index))
      const [first, second] = node.child(index).getContent()
      row.dom.append(linked(['td', { rowspan: 2 }], first!, spanned).dom)
      row.dom.append(linked(['td'], second!, height).dom)
      drawn.dom.append(row.dom)
      row.syncDrawSize()
    }
    drawn.syncDrawSize()
    return drawn
  }

  // With rows of 20 and 30, the merged cell still needs 80 - 20 = 60 in the second row, which
  // grows to 60. With 50 and 40 only 30 is missing, less than the row has. A lone row has none
  // below to pass the missing 60 to, so it takes that itself: 20 + 60 = 80.
  it.each([
    ['gives the last row what the rows lack', [20, 30], 80, [20, 60]],
    ['changes nothing where the rows are high enough', [50, 40], 80, [50, 40]],
    ['makes a row that is alone as high as itself', [20], 80, [80]],
  ])('%s', (_, heights, spanned, expected) => {
    const drawn = drawTable(heights, spanned)
    const rows: number[] = []
    drawn.forEach(row => {
      rows.push(new PmElement(row).getContentHeight())
    })
    expect(rows).toEqual(expected)
    expect(drawn.getContentHeight()).toBe(expected.reduce((sum, height) => sum + height))
  })
})

it('moves content down below what floats, and back up', () => {
  const handle = handleOf(['div', { style: 'padding-top: 5px' }])
  const padding = () => (handle.dom as HTMLElement).style.paddingTop
  // Each amount is added to the original 5px and replaces the one before: 20 gives 25px, not 35px.
  const paddings = [10, 20, 0].map(amount => {
    handle.setBlockerPadding(amount)
    return padding()
  })
  expect(paddings).toEqual(['15px', '25px', '5px'])
})

it('gives the height to what can take one', () => {
  const handle = handleOf(['div', ['div', ['span', { 'pm-container': 'true' }]]])
  handle._setContentHeight(12)
  expect(handle.dom.innerHTML).toBe(
    '<div style="height: 12px;"><span pm-container="true"></span></div>',
  )
})
