/*
 * Feeds small pieces of WordprocessingML, put together by string helpers, through the whole
 * conversion and checks the lists that come out. Numbers are checked by `numbersOf`, which counts
 * the converted items from the `listMap` of the edit area as the engine would. Places are checked
 * by attributes such as `markerShift`, `markerSpace` and `indentFirst`, and by whether the content
 * begins with a tab. Lengths in the XML are twips, of which 15 make a px, and font sizes are half
 * points, while the expected places are px.
 */
import { describe, expect, it } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import type { NodeJson } from '../../document-json.ts'
import { bodyOf, convertBody, p, rootPart } from '../testing/convert-body.ts'

/**
 * `more` goes behind the text, for a suffix, alignment, indents or look. Some cases replace the
 * `w:start` or `w:numFmt` element by its exact spelling, so a change to this string makes their
 * replacements do nothing.
 */
const level = (index: number, format: string, text: string, more = '') =>
  `<w:lvl w:ilvl="${index}"><w:start w:val="1"/><w:numFmt w:val="${format}"/><w:lvlText w:val="${text}"/>${more}</w:lvl>`
/**
 * The definition that lists share: lists of one family go on with each other's numbers.
 */
const family = (id: number, levels: string) =>
  `<w:abstractNum w:abstractNumId="${id}">${levels}</w:abstractNum>`
/**
 * An instance, which paragraphs name by `id`. `overrides` change levels for this list alone.
 */
const list = (id: number, familyId: number, overrides = '') =>
  `<w:num w:numId="${id}"><w:abstractNumId w:val="${familyId}"/>${overrides}</w:num>`
/**
 * `end` stands right behind the numbering among the paragraph's properties, so it can take spacing
 * or the look of the paragraph's end.
 */
const item = (id: number, index = 0, end = '', look = '') =>
  p('x', `<w:numPr><w:ilvl w:val="${index}"/><w:numId w:val="${id}"/></w:numPr>${end}`, look)
/**
 * As the look of a text this hides the text alone.
 */
const hidden = '<w:vanish/>'
/**
 * Hides the paragraph's end, so that what follows goes on in the same line. A paragraph is hidden
 * as a whole only with both, as in `item(1, 0, hiddenEnd, hidden)`.
 */
const hiddenEnd = `<w:rPr>${hidden}</w:rPr>`

/**
 * What the tests read of a list in the `listMap`, with one config for each level. `numbersOf` goes
 * through nine of them.
 */
interface ListJson {
  readonly configs: readonly { start: number; format: string; text: string; align?: string }[]
}

/** The numbers that the engine gives the items, which counts up by one and anew below a higher level. */
function numbersOf(body: string, numbering: string): string[] {
  // The edit area holds both the items and, in its attributes, the lists that they name by
  // `listId`.
  const area = rootPart(convertBody(body, { numbering }), 'edit_area')
  const lists = new Map(Object.entries((area.attrs?.listMap ?? {}) as Record<string, ListJson>))
  // For each list, the number that the next item of each level gets, not the last one given. Kept
  // by id, so that a list goes on after items of another.
  const counts = new Map<string, number[]>()
  return area.content!.map(({ attrs }: NodeJson) => {
    const id = String(attrs?.listId)
    const own = Number(attrs?.listLevel)
    const { configs } = lists.get(id)!
    // A list that is met for the first time has all its levels at their starts.
    const next = counts.get(id) ?? configs.map(({ start }) => start)
    counts.set(id, next)
    // A higher level that has had no item yet counts as if it had one: if a list that starts at 1
    // begins with an item of level 1, `next[0]` becomes 2 and the item shows 1 for the level
    // above.
    for (let above = 0; above < own; above++) {
      if (next[above] === configs[above]!.start) next[above]!++
    }
    // `next` is one ahead for the levels above, hence the minus 1. After "1." it is [2, 1], so an
    // item of level 1 has the path [1, 1] and reads "1.1"; the one after it reads "1.2".
    const path = next.slice(0, own + 1).map((number, i) => (i < own ? number - 1 : number))
    next[own]!++
    // Each item has the levels below it begin anew: after "1.2" comes "2.", and then "2.1".
    for (let below = own + 1; below < 9; below++) next[below] = configs[below]!.start
    const { format, text } = configs[own]!
    // The sign itself follows the seven characters of `bullet_`.
    if (format.startsWith('bullet_')) return format.slice(7)
    // Digits in the text count from 1, the path from 0. A level below the item's own isn't in the
    // path and leaves nothing.
    return text.replace(/%(\d)/g, (_, digit) => String(path[Number(digit) - 1] ?? ''))
  })
}

// The facts are worded to go on from the name of the group, as in "numbers count by level".
describe('numbers', () => {
  const outline = family(0, level(0, 'decimal', '%1.') + level(1, 'decimal', '%1.%2'))
  // Without this a second list of the same family goes on: "1. 2. 3." instead of "1. 2. 1. 2.".
  const restart = '<w:lvlOverride w:ilvl="0"><w:startOverride w:val="1"/></w:lvlOverride>'
  // `lists` is put behind `outline`, which has taken the family id 0, so cases with levels of
  // their own use family 1. `numbers` are the texts of all items that are left, joined by spaces:
  // a hidden item is missing there but still counts, which makes the next one "2.".
  const cases: readonly (readonly [fact: string, body: string, lists: string, numbers: string])[] =
    [
      [
        'count by level',
        item(1) + item(1, 1) + item(1, 1) + item(1) + item(1, 1),
        list(1, 0),
        '1. 1.1 1.2 2. 2.1',
      ],
      [
        'go on in a list of the same family',
        item(1) + item(2) + item(1),
        list(1, 0) + list(2, 0),
        '1. 2. 3.',
      ],
      [
        'begin anew where told',
        item(1) + item(1) + item(2) + item(2),
        list(1, 0) + list(2, 0, restart),
        '1. 2. 1. 2.',
      ],
      [
        'begin with another number',
        item(1) + item(1),
        list(1, 0, restart.replace('val="1"', 'val="7"')),
        '7. 8.',
      ],
      [
        'begin where the family does in a level of their own that doesn’t say it',
        item(1) + item(1),
        list(
          1,
          0,
          `<w:lvlOverride w:ilvl="0">${level(0, 'decimal', '%1)').replace('<w:start w:val="1"/>', '')}</w:lvlOverride>`,
        ),
        '1) 2)',
      ],
      ['count hidden paragraphs', item(1, 0, hiddenEnd, hidden) + item(1), list(1, 0), '2.'],
      [
        'stand before a title that the text of its clause follows in the same line',
        item(1, 0, hiddenEnd) + p('text') + item(1),
        list(1, 0),
        '1. 2.',
      ],
      [
        'leave out the bullets above them',
        item(1) + item(1, 1),
        family(1, level(0, 'bullet', '-') + level(1, 'decimal', '%1.%2')) + list(1, 1),
        '- .1',
      ],
      [
        'are those of formats that older programs don’t know',
        item(1) + item(1),
        family(
          1,
          level(0, '', '%1)').replace(
            '<w:numFmt w:val=""/>',
            '<mc:AlternateContent><mc:Choice><w:numFmt w:val="custom" w:format="α, β, γ, ..."/></mc:Choice><mc:Fallback><w:numFmt w:val="decimal"/></mc:Fallback></mc:AlternateContent>',
          ),
        ) + list(1, 1),
        'α β',
      ],
      [
        'are signs in scripts that the engine doesn’t count in',
        item(1) + item(1) + item(1, 1) + item(1),
        family(1, level(0, 'hebrew1', '%1.') + level(1, 'decimal', '%2.')) + list(1, 1),
        'א ב 1. ג',
      ],
    ]
  // Family 0 is there in each case, whether its lists use it or not.
  it.each(cases)('%s', (_fact, body, lists, numbers) => {
    expect(numbersOf(body, outline + lists).join(' ')).toBe(numbers)
  })

  // `numbersOf` restarts lower levels whenever a higher one counts. So "2)" comes out after "2."
  // only if the converter gives the item a list whose second level starts at 2.
  it('go on below a higher level that doesn’t restart them', () => {
    // `w:lvlRestart` of 0 means that no higher level has this one begin anew.
    const levels =
      level(0, 'decimal', '%1.') + level(1, 'decimal', '%2)', '<w:lvlRestart w:val="0"/>')
    const body = item(1) + item(1, 1) + item(1) + item(1, 1) + item(1, 1)
    expect(numbersOf(body, family(0, levels) + list(1, 0))).toEqual(['1.', '1)', '2.', '2)', '3)'])
  })

  // The hanging indent of 360 twips is 24 px. The engine gives a marker 28 px, so it has to move
  // by 4. Where the number doesn't fit into the 24 px, there is no shift.
  it('begin where they hang, if that is nearer to the text than 30 px and leaves them room', () => {
    const hanging = '<w:pPr><w:ind w:left="360" w:hanging="360"/></w:pPr>'
    const bullets = family(1, level(0, 'bullet', '•', hanging)) + list(2, 1)
    // Letters of 20 pt: a bullet of this size still fits.
    const large = level(0, 'bullet', '•', `${hanging}<w:rPr><w:sz w:val="40"/></w:rPr>`)
    // 120 twips are 8 px behind each letter, which makes 16 px for the two of "1.".
    const spaced = level(0, 'decimal', '%1.', `${hanging}<w:rPr><w:spacing w:val="120"/></w:rPr>`)
    // Converts so many items of one list and keeps each shift that occurs once, in the order in
    // which they first appear.
    const markers = (id: number, count: number) => {
      const numbers = family(0, level(0, 'decimal', '%1.', hanging)) + list(1, 0)
      const others = family(2, large) + list(3, 2) + family(3, spaced) + list(4, 3)
      const numbering = numbers + bullets + others
      const blocks = bodyOf(item(id).repeat(count), { numbering })
      return [...new Set(blocks.map(({ attrs }) => attrs?.markerShift))]
    }
    // Up to "99." all numbers fit. Among 1000 some are too wide, so both results occur. Bullets
    // stay as wide as they are, however many there are.
    const found = [markers(1, 99), markers(1, 1000), markers(2, 100), markers(3, 1), markers(4, 1)]
    // The last one is 16 px wider than its letters.
    expect(found).toEqual([[4], [4, undefined], [4], [4], [undefined]])
  })

  // The same list is used in the body, in a footnote and in a text box, and each of these three
  // has to count for itself.
  it('begin anew in notes and text boxes', () => {
    const numbering = family(0, level(0, 'decimal', '%1.')) + list(1, 0)
    const note = '<w:r><w:footnoteReference w:id="2"/></w:r>'
    // The box sits in the same paragraph as the reference to the note, between the two items of
    // the body.
    const box = `<w:r><w:pict><v:rect style="width:99pt;height:99pt"><v:textbox><w:txbxContent>${item(1)}</w:txbxContent></v:textbox></v:rect></w:pict></w:r>`
    const payload = convertBody(`${item(1)}<w:p>${note}${box}</w:p>${item(1)}`, {
      numbering,
      footnotes: `<w:footnote w:id="2">${item(1)}</w:footnote>`,
    })
    // The start of the topmost level for each list id, from wherever in the tree a `listMap` is
    // found.
    const starts = new Map<string, number>()
    const used: string[] = []
    // Goes through the whole tree, since notes and boxes may keep their lists elsewhere than the
    // body does.
    const visit = ({ attrs, content = [] }: NodeJson) => {
      for (const [id, { configs }] of Object.entries(
        (attrs?.listMap ?? {}) as Record<string, ListJson>,
      )) {
        starts.set(id, configs[0]!.start)
      }
      if (attrs?.listId) used.push(String(attrs.listId))
      for (const child of content) visit(child)
    }
    visit(payload.content.data)
    // Two items in the body, one in the note and one in the box.
    expect(used).toHaveLength(4)
    // The two of the body share an id, as the second goes on from the first.
    expect(new Set(used).size).toBe(3)
    expect([...new Set(used)].map(id => starts.get(id))).toEqual([1, 1, 1])
  })

  // 180 twips are 12 px, which leaves a shift of 28 - 12 = 16 for a digit that fits.
  it('begin where they hang, however near that is to the text, if that is behind them', () => {
    const hanging = '<w:pPr><w:ind w:left="180" w:hanging="180"/></w:pPr>'
    const [digit, arrow] = [level(0, 'decimal', '%1', hanging), level(0, 'bullet', '➢', hanging)]
    // At 24 pt the arrow is wider than the 12 px, so it isn't shifted and a tab leads to the text.
    const shifts = [digit, arrow.replace('</w:lvl>', '<w:rPr><w:sz w:val="48"/></w:rPr></w:lvl>')]
    // Text begins 12 px behind the marker, to which the engine gives 28.
    expect(
      shifts.map(look => {
        const [{ attrs, content }] = bodyOf(item(1), {
          numbering: family(0, look) + list(1, 0),
        }) as [NodeJson]
        return [attrs?.markerShift, content?.[0]?.type]
      }),
    ).toEqual([
      [16, 'text'],
      [undefined, 'tab'],
    ])
  })

  // Depends on the widths of letters, and so on the fonts that the tests bring.
  itInTestFonts('are followed by a tab to the next stop behind them, and so may be blank', () => {
    // No `w:ilvl` is given, which means the topmost level.
    const own = (ind: string) => `<w:numPr><w:numId w:val="1"/></w:numPr><w:ind ${ind}/>`
    // Gives whether a tab node comes first, and how far the first line begins behind the left
    // indent.
    const indents = (look: string, ind: string) => {
      const numbering = family(0, look) + list(1, 0)
      const [block] = bodyOf(p('x', own(ind)), { numbering })
      const isTabbed = block?.content?.[0]?.type === 'tab'
      return [isTabbed, Number(block?.attrs?.indentFirst) - Number(block?.attrs?.indentLeft)]
    }
    const from = (start: number) =>
      level(0, 'decimal', '%1.').replace('<w:start w:val="1"/>', `<w:start w:val="${start}"/>`)
    // Stops are 48 px apart: the first number ends 3 px before one, the second behind it.
    const nearStop = 'w:left="420" w:firstLine="0"'
    // The indent of 420 twips is 28 px. "25." ends at about 45 px, so the text begins at the stop
    // at 48 px, 20 px behind the indent, and needs no tab node.
    expect(indents(from(25), nearStop)).toEqual([false, 20])
    // Five digits and a point reach beyond 48 px, so a tab has to lead to a later stop.
    expect(indents(from(26_666), nearStop)).toEqual([true, 28])
    // Only the tab behind a blank bullet is seen, and it ends at the left indent, where the other
    // lines begin.
    expect(indents(level(0, 'bullet', ' '), 'w:left="480" w:hanging="480"')).toEqual([false, 0])
  })

  itInTestFonts(
    'keep the distance from their text that the file asks for, whatever stops there are',
    () => {
      const gap = '<w:legacy w:legacy="1" w:legacySpace="600"/>'
      const numbering = family(0, level(0, 'decimal', '%1', gap)) + list(1, 0)
      // The paragraph's own stop at 500 twips is 33.3 px, nearer than the gap allows, and so
      // mustn't be the one that the tab leads to.
      const body = p(
        'x',
        '<w:numPr><w:numId w:val="1"/></w:numPr><w:tabs><w:tab w:val="left" w:pos="500"/></w:tabs>',
      )
      const [item] = rootPart(convertBody(body, { numbering }), 'edit_area').content!
      expect(item!.content![0]!.type).toBe('tab')
      // A digit of 10 pt is 6.67 px wide, and 600 twips are 40 px.
      const [stop] = item!.attrs!.tabStops as { pos: number }[]
      // 6.67 px for the digit and 40 px for the gap.
      expect(stop!.pos).toBeCloseTo(46.67, 0)
    },
  )

  // The paragraph hangs by 450 twips, which are 30 px and more than the marker's 28, so it has no
  // shift. The items around it hang by the level's 24 px.
  it('begin where their paragraph hangs, if that isn’t where their level does', () => {
    const hanging = '<w:pPr><w:ind w:left="360" w:hanging="360"/></w:pPr>'
    const numbering = family(0, level(0, 'decimal', '%1.', hanging)) + list(1, 0)
    const own = '<w:numPr><w:numId w:val="1"/></w:numPr><w:ind w:left="450" w:hanging="450"/>'
    const body = item(1) + p('x', own) + item(1)
    const shifts = bodyOf(body, { numbering }).map(({ attrs }) => attrs?.markerShift)
    expect(shifts).toEqual([4, undefined, 4])
    // A place of its own doesn't take the paragraph out of the count.
    expect(numbersOf(body, numbering)).toEqual(['1.', '2.', '3.'])
  })

  // At 12 pt a sign is 16 px wide, so the digit and the point "、" fill the 32 px of the hanging
  // indent.
  it('begin at their place where East Asian points fill the way to the text', () => {
    const look =
      '<w:pPr><w:ind w:left="480" w:hanging="480"/></w:pPr><w:rPr><w:sz w:val="24"/></w:rPr>'
    const numbering = family(0, level(0, 'ideographDigital', '%1、', look)) + list(1, 0)
    expect(bodyOf(item(1), { numbering })[0]!.attrs?.markerShift).toBeCloseTo(4, 0)
  })

  // The number of the higher level is already written into the text as "1st", while "%2" is left
  // for the engine to count.
  it('have the font of the text around them where they count in words of a higher level', () => {
    const levels = level(0, 'ordinal', '%1') + level(1, 'decimal', '%1.%2')
    const area = rootPart(
      convertBody(item(1) + item(1, 1), { numbering: family(0, levels) + list(1, 0) }),
      'edit_area',
    )
    const [only] = Object.values(area.attrs?.listMap as Record<string, ListJson>)
    expect(only?.configs[1]?.text).toBe('1st.%2')
  })

  // `markerRise` is what the marker's font adds to the height of the line. For Symbol that is
  // (1.005 - 0.933 + 0.22 - 0.216) × 13.33, or about 1 px.
  it('make their line higher where their font reaches further up or down than the text', () => {
    const riseOf = (font: string, spacing = '', more = '') => {
      const look = `<w:rPr><w:rFonts w:ascii="${font}"/>${more}</w:rPr>`
      const numbering = family(0, level(0, 'bullet', '\uf0b7', look)) + list(1, 0)
      return bodyOf(item(1, 0, spacing), { numbering })[0]!.attrs?.markerRise
    }
    // Times New Roman reaches 0.933 and 0.216 of its size up and down, Symbol 1.005 and 0.22: of 13.33 px.
    expect(riseOf('Symbol')).toBeCloseTo(1, 1)
    // A line height of 480 is double, and the rise doubles with it.
    expect(riseOf('Symbol', '<w:spacing w:line="480" w:lineRule="auto"/>')).toBeCloseTo(2, 1)
    expect(riseOf('Courier New')).toBeCloseTo(1.1, 1)
    // Here a missing rise is as good as a tiny one.
    expect(riseOf('Symbol', '', '<w:position w:val="-2"/>') ?? 0).toBeLessThan(0.2)
    // A line of exact height doesn't grow, whatever font stands in it.
    const exact = '<w:spacing w:line="240" w:lineRule="exact"/>'
    expect([riseOf('Wingdings'), riseOf('Symbol', exact)]).toEqual([undefined, undefined])
  })

  // The Unicode bullet takes the place of the font's own sign, and the outline makes up for the
  // difference in size. Without a symbol font there is none.
  it('have an outline that makes the bullets of symbol fonts as large as they are there', () => {
    const font = '<w:rPr><w:rFonts w:ascii="Symbol"/><w:sz w:val="20"/></w:rPr>'
    const marksOfBullet = (look: string) =>
      bodyOf(item(1), {
        numbering: family(0, level(0, 'bullet', '•', look)) + list(1, 0),
      })[0]?.attrs?.listMarks
    expect(marksOfBullet(font)).toEqual([{ _: 'text_outline', value: '#000000', width: 0.89 }])
    expect(marksOfBullet('')).toBeUndefined()
  })

  // Roman numbers name their side even if the level doesn't; decimal ones leave `align` out.
  it.each([
    ['lowerRoman', '', 'start'],
    ['lowerRoman', '<w:lvlJc w:val="right"/>', 'right'],
    ['decimal', '', undefined],
  ])('in %s with "%s" stand at the %s', (format, more, align) => {
    const numbering = family(0, level(0, format, '%1.', more)) + list(1, 0)
    const area = rootPart(convertBody(item(1), { numbering }), 'edit_area')
    const [only] = Object.values(area.attrs?.listMap as Record<string, ListJson>)
    expect(only?.configs[0]?.align).toBe(align)
  })

  // The text is cut to 255 characters: 40 for the twenty "%1" and 215 times "x". Of the twenty
  // numbers only nine are kept, one for each level there may be.
  it('are no longer than what fits in a line or two', () => {
    const levels = level(0, 'decimal', '%1'.repeat(20) + 'x'.repeat(9000))
    const [number] = numbersOf(item(1), family(0, levels) + list(1, 0))
    expect(number).toMatch(/^1{9}x{215}$/)
  })

  // The last level claims to be decimal, but its text is a single sign from the private range of
  // symbol fonts, so it is a bullet. The "o" of Courier New is a plain letter and stays.
  it('are Unicode signs for the bullets of symbol fonts', () => {
    const font = (name: string) => `<w:rPr><w:rFonts w:ascii="${name}"/></w:rPr>`
    const levels =
      level(0, 'bullet', '\uf0b7', font('Symbol')) +
      level(1, 'bullet', '\uf0a7', font('Wingdings')) +
      level(2, 'bullet', 'o', font('Courier New')) +
      level(3, 'decimal', '\uf06c', font('Wingdings'))
    const body = item(1) + item(1, 1) + item(1, 2) + item(1, 3)
    expect(numbersOf(body, family(0, levels) + list(1, 0))).toEqual(['•', '▪', 'o', '●'])
  })

  // The size of 32 half points is kept as 16 pt, and no mark for the lowered position comes with
  // it.
  it('stand on the line also where their list lowers them', () => {
    const look = '<w:rPr><w:position w:val="-6"/><w:sz w:val="32"/></w:rPr>'
    const numbering = family(0, level(0, 'decimal', '%1.', look)) + list(1, 0)
    expect(bodyOf(item(1), { numbering })[0]?.attrs?.listMarks).toEqual([
      { _: 'font_size', value: 16 },
    ])
  })
})

// Here the style names the list, and the paragraph only names the style.
describe('lists in styles', () => {
  const indent = (left: number) => `<w:pPr><w:ind w:left="${left}" w:hanging="360"/></w:pPr>`
  const numbering = family(0, level(0, 'decimal', '%1.', indent(1440))) + list(1, 0)
  const styles = (more: string) =>
    `<w:style w:type="paragraph" w:styleId="Item"><w:pPr><w:numPr><w:numId w:val="1"/></w:numPr>${more}</w:pPr></w:style>`
  // `own` goes into the paragraph, `more` into the style.
  const attrsOf = (own: string, more = '') =>
    bodyOf(p('x', `<w:pStyle w:val="Item"/>${own}`), { numbering, styles: styles(more) })[0]?.attrs

  // 1440 twips are 96 px, less 30 makes 66. The style's own 750 twips are 50 px, which leaves 20.
  it('take their indents from the list, unless the style has its own', () => {
    // The engine moves the first level 30 px in.
    expect(attrsOf('')).toMatchObject({ listLevel: 0, indentLeft: 66, indentFirst: 66 })
    expect(attrsOf('', '<w:ind w:left="750" w:hanging="360"/>')).toMatchObject({ indentLeft: 20 })
  })

  // A `w:numId` of 0 means no list. The indents that came from the list go with it.
  it('are left by a paragraph that says so', () => {
    const attrs = attrsOf('<w:numPr><w:numId w:val="0"/></w:numPr>')
    expect(attrs).not.toHaveProperty('listId')
    expect(attrs).not.toHaveProperty('indentLeft')
  })
})

// The cases give the place where the marker's room ends and what the content begins with: a text
// if that place is already a stop, or else a tab.
it('has a text begin at the next tab stop after a number that doesn’t hang', () => {
  const attrsOf = (indent: string, tabs = '') => {
    const inside = `<w:pPr>${tabs}<w:ind ${indent}/></w:pPr>`
    const numbering = family(0, level(0, 'decimal', '%1.', inside)) + list(1, 0)
    const { attrs, content } = bodyOf(item(1), { numbering })[0]!
    // A marker has 30 px, from which on a tab leads to a stop that is further away.
    return [Number(attrs?.indentFirst ?? 0) + 30, content?.[0]?.type]
  }
  // The room ends at 28 px and the next usual stop is at 48, so a tab is needed.
  expect(attrsOf('w:left="0" w:firstLine="0"')).toEqual([28, 'tab'])
  // From 24 px on, a number this short ends before the stop at 48 px, so its room is made to end
  // right there.
  expect(attrsOf('w:left="360" w:firstLine="0"')).toEqual([48, 'text'])
  // 420 twips are 28 px, just where the room ends.
  const near = '<w:tabs><w:tab w:val="num" w:pos="420"/></w:tabs>'
  expect(attrsOf('w:left="0" w:firstLine="0"', near)).toEqual([28, 'text'])
  const far = '<w:tabs><w:tab w:val="left" w:pos="4320"/></w:tabs>'
  // 24 px of indent and 24 of first line, with 28 for the marker, make 76. The stop at 288 px is
  // still far away.
  expect(attrsOf('w:left="360" w:firstLine="360"', far)).toEqual([76, 'tab'])
})

// A style that leaves the list, or moves to another level, mustn't keep the stop of the level that
// its base has.
it('has no tab stops of the level that its style’s own base is of', () => {
  const stopAt = (place: number) => `<w:tabs><w:tab w:val="num" w:pos="${place}"/></w:tabs>`
  // The stops tell the levels apart: 300 twips are 20 px, 600 are 40.
  const levels = [0, 1].map(index =>
    level(index, 'decimal', '%1.', `<w:pPr>${stopAt(300 * (index + 1))}</w:pPr>`),
  )
  const numbering = family(0, levels.join('')) + list(1, 0)
  const style = (id: string, base: string, properties: string) =>
    `<w:style w:type="paragraph" w:styleId="${id}"><w:basedOn w:val="${base}"/><w:pPr>${properties}</w:pPr></w:style>`
  // "Set" has the same stop as the topmost level, but written in the style itself, so "FreeSet"
  // keeps it though it leaves the list.
  const styles = [
    style('Upper', '', '<w:numPr><w:numId w:val="1"/></w:numPr>'),
    style('Lower', 'Upper', '<w:numPr><w:ilvl w:val="1"/></w:numPr>'),
    style('Free', 'Upper', '<w:numPr><w:numId w:val="0"/></w:numPr>'),
    style('Set', 'Upper', stopAt(300)),
    style('FreeSet', 'Set', '<w:numPr><w:numId w:val="0"/></w:numPr>'),
  ].join('')
  const firstStopOf = (id: string) => {
    // Puts a tab before the text, so that the paragraph has a use for its stops; `$&` puts back
    // what was matched.
    const text = p('x', `<w:pStyle w:val="${id}"/>`).replace('<w:t ', '<w:tab/>$&')
    const [stop] = bodyOf(text, { styles, numbering })[0]!.attrs!.tabStops as { pos: number }[]
    return stop!.pos
  }
  // 48 px is the usual distance of stops, as "Free" has none of its own.
  expect(['Upper', 'Lower', 'Free', 'FreeSet'].map(firstStopOf)).toEqual([20, 40, 48, 20])
})

// A dash as the text of a decimal level has no number in it, and has to stand where the same dash
// stands as a bullet.
it('stands right before its text where nothing parts them, also as a dash', () => {
  const none = '<w:suff w:val="nothing"/>'
  const looks = ['bullet', 'decimal'].map(format => {
    const numbering = family(0, level(0, format, '-', none)) + list(1, 0)
    return bodyOf(item(1), { numbering })[0]!.attrs!
  })
  expect(looks).toMatchObject([{ markerSpace: 0 }, { markerSpace: 0 }])
  expect(looks[0]!.indentFirst).toBe(looks[1]!.indentFirst)
})

// Both texts have two letters, Chinese ones in the first and Korean ones in the second, so the
// difference is that of two letters' widths.
itInTestFonts(
  'has its text begin nearer behind Korean letters, which are narrower than they are high',
  () => {
    const inside = '<w:suff w:val="nothing"/><w:rPr><w:rFonts w:ascii="Malgun Gothic"/></w:rPr>'
    const firstOf = (text: string) => {
      const numbering = family(0, level(0, 'decimal', text, inside)) + list(1, 0)
      return Number(bodyOf(item(1), { numbering })[0]!.attrs!.indentFirst)
    }
    expect(firstOf('第章') - firstOf('제장')).toBeCloseTo(2.3, 0)
  },
)

// The text has 8 pt, and the tab takes that size.
it('has a tab behind it that makes its line no higher than its text', () => {
  const inside = '<w:pPr><w:ind w:left="1440" w:hanging="720"/></w:pPr>'
  const numbering = family(0, level(0, 'decimal', '%1.', inside)) + list(1, 0)
  const [tab] = bodyOf(item(1, 0, '', '<w:sz w:val="16"/>'), { numbering })[0]!.content!
  expect(tab).toEqual({ type: 'tab', marks: [{ _: 'font_size', value: 8 }] })
})

// The highlight belongs to the paragraph's end, which gives the number its look. The tab needs it
// too, or there would be a hole between number and text.
it('has its ground go on up to the text', () => {
  const inside = '<w:pPr><w:ind w:left="1440" w:hanging="720"/></w:pPr>'
  const numbering = family(0, level(0, 'decimal', '%1.', inside)) + list(1, 0)
  const marked = item(1).replace(
    '</w:numPr>',
    '</w:numPr><w:rPr><w:highlight w:val="yellow"/></w:rPr>',
  )
  const ground = [{ _: 'background_color', value: '#ffff00' }]
  const [paragraph] = bodyOf(marked, { numbering })
  expect(paragraph?.attrs?.listMarks).toEqual(ground)
  expect(paragraph?.content?.[0]).toEqual({ type: 'tab', marks: ground })
})

// All cases hang by 24 px. A marker that fits ends there and the text follows at once; one that
// doesn't keeps its full room and gets a tab.
itInTestFonts(
  'has a text begin at the next tab stop after a number that is too long to hang',
  () => {
    const firstOf = (text: string, more = '', format = 'decimal') => {
      const hanging = `${more}<w:pPr><w:ind w:left="360" w:hanging="360"/></w:pPr>`
      const numbering = family(0, level(0, format, text, hanging)) + list(1, 0)
      const { attrs, content } = bodyOf(item(1), { numbering })[0]!
      return [Number(attrs?.indentFirst ?? 0) + 30, content?.[0]?.type]
    }
    expect(firstOf('(%1)')).toEqual([24, 'text'])
    // The engine's marker has 2 px before its letters, which begin at the margin.
    expect(firstOf('Chapter %1:')).toEqual([28, 'tab'])
    expect(firstOf('%1%1%1', '', 'ordinalText')).toEqual([28, 'tab'])
    expect(firstOf('%1.', '<w:lvlJc w:val="right"/>')).toEqual([17, 'tab'])
    // 21 px wide, and 26 px in bold
    const arial = (more: string) => `<w:rPr><w:rFonts w:ascii="Arial"/>${more}</w:rPr>`
    // 21 px fit into 24, the 26 px in bold don't, so the width has to be measured in the level's
    // own font and weight.
    expect(firstOf('lllllll', arial(''))).toEqual([24, 'text'])
    expect(firstOf('lllllll', arial('<w:b/>'))).toEqual([28, 'tab'])
  },
)

// 180 twips are 12 px, less 2 makes 10. For 360 twips no space is set.
it('ends as far before the text as it hangs where it is aligned to the right', () => {
  const spaceOf = (hanging: number) => {
    const place = `<w:lvlJc w:val="right"/><w:pPr><w:ind w:left="2160" w:hanging="${hanging}"/></w:pPr>`
    const numbering = family(0, level(0, 'lowerRoman', '%1.', place)) + list(1, 0)
    return bodyOf(item(1), { numbering })[0]!.attrs?.markerSpace
  }
  // Its letters end 2 px before that.
  expect([spaceOf(180), spaceOf(360)]).toEqual([10, undefined])
})

// 480 twips are 32 px. Neither a cleared stop within them nor a stop at 0, where the bullet itself
// stands, may change where the text begins.
it('hangs as far as its text whatever stops are cleared, or stand where it does', () => {
  const firstOf = (stop: string) => {
    const hanging = `<w:pPr><w:tabs>${stop}</w:tabs><w:ind w:left="480" w:hanging="480"/></w:pPr>`
    const numbering = family(0, level(0, 'bullet', '•', hanging)) + list(1, 0)
    const { attrs, content } = bodyOf(item(1), { numbering })[0]!
    return [Number(attrs?.indentFirst ?? 0) + 30, content?.[0]?.type]
  }
  const usual = [32, 'text']
  expect(firstOf('')).toEqual(usual)
  expect(firstOf('<w:tab w:val="clear" w:pos="360"/>')).toEqual(usual)
  expect(firstOf('<w:tab w:val="num" w:pos="0"/>')).toEqual(usual)
})

// The break becomes a block of its own before the paragraph, and the number has to go with the
// text rather than with the break.
it('stands with its text where a page break begins the paragraph', () => {
  const numbering = family(0, level(0, 'decimal', '%1.')) + list(1, 0)
  const broken = item(1).replace('<w:t ', '<w:br w:type="page"/><w:t ')
  const [page, text] = bodyOf(p('above') + broken, { numbering }).slice(-2)
  expect(page?.type).toBe('page_break')
  expect(text?.attrs).toHaveProperty('listId')
  expect(text?.content?.map(({ type }) => type)).toEqual(['tab', 'text'])
})
