import { describe, expect, it } from 'vitest'
import { provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import { type LineBox, readLineBox } from '#common/text/lines/line-box.ts'
import { bodyOf, lineHeightOf, marksOf, p } from '../testing/convert-body.ts'

const style = (id: string, inside: string, kind = 'paragraph') =>
  `<w:style w:type="${kind}" w:styleId="${id}"><w:name w:val="${id}"/>${inside}</w:style>`

describe('the look of text', () => {
  const styles = [
    '<w:docDefaults><w:rPrDefault><w:rPr><w:sz w:val="22"/></w:rPr></w:rPrDefault></w:docDefaults>',
    style('Strong', '<w:rPr><w:b/></w:rPr>'),
    style('Stronger', '<w:basedOn w:val="Strong"/><w:rPr><w:b/><w:i/></w:rPr>'),
    style('Emphasis', '<w:rPr><w:b/></w:rPr>', 'character'),
  ].join('')
  const cases: readonly (readonly [fact: string, style: string, run: string, marks: string])[] = [
    ['comes from the paragraph', 'Strong', '', 'strong'],
    ['adds up in a chain of styles', 'Stronger', '', 'em,strong'],
    ['flips between kinds of styles', 'Strong', '<w:rStyle w:val="Emphasis"/>', ''],
    ['is what the run itself says', 'Strong', '<w:rStyle w:val="Emphasis"/><w:b/>', 'strong'],
    ['may be taken away', 'Strong', '<w:b w:val="0"/>', ''],
    [
      'stands apart by twentieths of a point',
      '',
      '<w:spacing w:val="-15"/>',
      'letter_spacing -0.75',
    ],
    [
      'tints theme colours',
      '',
      '<w:color w:themeColor="text1" w:themeTint="80"/>',
      'color #7f7f7f',
    ],
    [
      'shades theme colours',
      '',
      '<w:color w:themeColor="accent1" w:themeShade="BF"/>',
      'color #376092',
    ],
    [
      'has the colour that letters are filled with',
      '',
      '<w:color w:val="000000"/><w14:textFill><w14:solidFill><w14:srgbClr w14:val="0070C0"/></w14:solidFill></w14:textFill>',
      'color #0070c0',
    ],
    [
      'is white within a line in a colour of its own',
      '',
      '<w:color w:val="F79646"/><w14:textOutline w14:w="12700"><w14:solidFill><w14:srgbClr w14:val="F79646"/></w14:solidFill></w14:textOutline><w14:textFill><w14:solidFill><w14:srgbClr w14:val="FFFFFF"/></w14:solidFill></w14:textFill>',
      'color #ffffff,text_outline #f79646',
    ],
    [
      'leaves nothing but a line around letters without filling',
      '',
      '<w:color w:val="FF0000"/><w14:textOutline w14:w="12700"><w14:solidFill><w14:srgbClr w14:val="FF0000"/></w14:solidFill></w14:textOutline><w14:textFill><w14:noFill/></w14:textFill>',
      'text_gradient #00000000 0%,#00000000 100%,text_outline #ff0000',
    ],
    [
      'lets through what is behind letters',
      '',
      '<w:color w:val="FF0000"/><w14:textFill><w14:solidFill><w14:srgbClr w14:val="FF0000"><w14:alpha w14:val="80000"/></w14:srgbClr></w14:solidFill></w14:textFill>',
      'color #ff0000,text_gradient #ff000033 0%,#ff000033 100%',
    ],
    [
      'has the colours that run through letters',
      '',
      '<w14:textFill><w14:gradFill><w14:gsLst><w14:gs w14:pos="0"><w14:srgbClr w14:val="FF0000"/></w14:gs><w14:gs w14:pos="100000"><w14:srgbClr w14:val="0000FF"/></w14:gs></w14:gsLst><w14:lin w14:ang="5400000"/></w14:gradFill></w14:textFill>',
      'color #800080,text_gradient #ff0000 0%,#0000ff 100%',
    ],
    [
      'has a frame around the text, and signs at its letters',
      '',
      '<w:bdr w:val="single" w:sz="4" w:color="FF0000"/><w:em w:val="comma"/>',
      'text_frame #ff0000,emphasis_marks comma',
    ],
    [
      'glows around letters',
      '',
      '<w14:glow w14:rad="101600"><w14:srgbClr w14:val="00FF00"><w14:alpha w14:val="60000"/></w14:srgbClr></w14:glow>',
      'text_shadow #00ff00cc',
    ],
    [
      'casts no shadow that is all seen through',
      '',
      '<w14:shadow w14:blurRad="50800" w14:dist="39000"><w14:srgbClr w14:val="000000"><w14:alpha w14:val="100000"/></w14:srgbClr></w14:shadow>',
      '',
    ],
    [
      'is a line around white letters',
      '',
      '<w:outline/><w:color w:val="FF0000"/>',
      'color #ffffff,text_outline #ff0000',
    ],
    [
      'shades white letters that stand out of their paper',
      '',
      '<w:emboss/>',
      'color #ffffff,text_outline #808080',
    ],
    [
      'has white letters throw a shade that stand out of a light ground',
      '',
      '<w:emboss/><w:shd w:val="clear" w:fill="FF6633"/>',
      'color #ffffff,text_shadow #404040ff,background_color #ff6633',
    ],
    [
      'shades those that are white themselves',
      '',
      '<w:imprint/><w:color w:val="FFFFFF"/>',
      'color #ffffff,text_outline #808080',
    ],
    [
      'is that of letters in relief which name one',
      '',
      '<w:imprint/><w:color w:val="008080"/>',
      'color #008080',
    ],
    ['stands on its line if all of it is raised', '', '<w:position w:val="8"/>', 'font_size 11'],
    [
      'stays on its line where it is large, as initials are',
      '',
      '<w:position w:val="-9"/><w:sz w:val="112"/>',
      'font_size 56',
    ],
    ['takes the room of wider letters', '', '<w:w w:val="150"/>', 'letter_spacing 2.75'],
    [
      'turns white on dark',
      '',
      '<w:shd w:val="clear" w:fill="000080"/>',
      'color #ffffff,background_color #000080',
    ],
  ]
  it.each(cases)('%s', (_fact, id, run, marks) => {
    const blocks = bodyOf(p('a', `<w:pStyle w:val="${id}"/>`, run), { styles })
    expect(marksOf(blocks)).toEqual([marks])
  })

  it.each([
    ['the style that is marked as usual', ' w:default="1"', 'Body', 'strong'],
    ['the normal one where none is marked', '', 'Normal', 'strong'],
    ['no other one', '', 'Body', ''],
  ])('is that of %s, where a paragraph names none', (_fact, mark, name, marks) => {
    const styles = `<w:style w:type="paragraph"${mark} w:styleId="a"><w:name w:val="${name}"/><w:rPr><w:b/></w:rPr></w:style>`
    expect(marksOf(bodyOf(p('a'), { styles }))).toEqual([marks])
  })

  it('is raised where the rest of the line is not', () => {
    const raised = '<w:r><w:rPr><w:position w:val="8"/></w:rPr><w:t>b</w:t></w:r>'
    const marks = marksOf(bodyOf(`<w:p><w:r><w:t>a</w:t></w:r>${raised}</w:p>`))
    expect(marks[1]).toMatch(/superscript/)
  })

  it('stands on its line if all of it is raised, also where it is drawn in the usual size then', () => {
    // Letters of 8 pt are set as raised ones of 10 pt.
    const raised = p('a', '', '<w:position w:val="8"/><w:sz w:val="16"/>')
    expect(marksOf(bodyOf(raised))).toEqual(['font_size 8'])
  })

  it('is smaller where East Asian letters are narrower than they can stand', () => {
    const narrow = p('文', '', '<w:sz w:val="40"/><w:w w:val="76"/>')
    expect(marksOf(bodyOf(narrow))).toEqual(['font_size 16,letter_spacing -0.8'])
  })

  it('has halves of points', () => {
    const [block] = bodyOf(p('a', '', '<w:sz w:val="21"/>'))
    expect(block?.content?.[0]?.marks).toEqual([{ _: 'font_size', value: 11, exact: 10.5 }])
  })

  it('keeps words apart from East Asian letters beside them', () => {
    const hasGaps = (text: string, properties = '') =>
      bodyOf(p(text, properties))[0]?.attrs?.hasScriptGaps
    expect(hasGaps('共3章')).toBe(true)
    const [noWords, noNumbers] = ['<w:autoSpaceDE w:val="0"/>', '<w:autoSpaceDN w:val="0"/>']
    expect(hasGaps('共3章', noWords)).toBe(true)
    expect(hasGaps('共3章', noNumbers)).toBeUndefined()
    expect(hasGaps('用Word写3章', noWords)).toBeUndefined()
    expect(hasGaps('用Word写3章', noNumbers)).toBe(true)
    // Wide signs have their room already.
    expect(hasGaps('ＧＨＱ内第Ⅲ章。')).toBeUndefined()
  })
})

describe('spaces between paragraphs', () => {
  const spaced = (before: number, after: number, more = '') =>
    `<w:spacing w:before="${before}" w:after="${after}"/>${more}`
  /** px below the first and above the second of two paragraphs */
  const between = (first: string, second: string, settings = '') => {
    const [above, below] = bodyOf(p('a', first) + p('b', second), { settings })
    return [above?.attrs?.paddingBottom ?? 0, below?.attrs?.paddingTop ?? 0]
  }

  it('are the larger of the two', () => {
    expect(between(spaced(0, 150), spaced(240, 0))).toEqual([10, 6])
    expect(between(spaced(0, 240), spaced(150, 0))).toEqual([16, 0])
  })

  it('add up where the file says so', () => {
    const settings = '<w:compat><w:doNotUseHTMLParagraphAutoSpacing/></w:compat>'
    expect(between(spaced(0, 150), spaced(240, 0), settings)).toEqual([10, 16])
    const automatic = '<w:spacing w:beforeAutospacing="1" w:afterAutospacing="1"/>'
    expect(between(automatic, automatic).map(px => Math.round(Number(px)))).toEqual([19, 0])
    expect(between(automatic, automatic, settings).map(px => Math.round(Number(px)))).toEqual([
      7, 7,
    ])
  })

  it('belong to the one that has no coloured ground', () => {
    const shaded = (before: number, after: number) =>
      spaced(before, after, '<w:shd w:val="clear" w:fill="FFFF00"/>')
    expect(between(shaded(0, 150), spaced(0, 0))).toEqual([0, 10])
    expect(between(spaced(0, 0), shaded(150, 0))).toEqual([10, 0])
    expect(between(shaded(0, 150), shaded(0, 0))).toEqual([10, 0])
  })

  it('vanish between paragraphs of one style that ask for it', () => {
    const contextual = spaced(150, 150, '<w:contextualSpacing/>')
    expect(between(contextual, contextual)).toEqual([0, 0])
  })
})

it('makes the end of a line no higher than its text', () => {
  const run = '<w:r><w:rPr><w:sz w:val="16"/></w:rPr><w:t>a</w:t><w:br/><w:t>b</w:t></w:r>'
  const [block] = bodyOf(`<w:p>${run}</w:p>`)
  expect(block?.content?.[1]).toEqual({
    type: 'hard_break',
    marks: [{ _: 'font_size', value: 8 }],
  })
})

it.each([
  // Arial's own lines are 23 pt.
  ['w:line="240" w:lineRule="auto"', { height: 30.67, size: 20 }],
  ['w:line="480" w:lineRule="auto"', { height: 61.33, size: 20 }],
  ['w:line="2.0"', { height: 61.33, size: 20 }],
  ['w:line="480" w:lineRule="exact"', { height: 32 }],
  ['w:line="240" w:lineRule="atLeast"', { height: 30.67, size: 20, isLeast: true }],
  // It has room for letters of 31 pt.
  ['w:line="720" w:lineRule="atLeast"', { height: 48, size: 31.3, isLeast: true }],
])('has lines as high as the file says: %s', (spacing, expected) => {
  const font = '<w:rFonts w:ascii="Arial"/><w:sz w:val="40"/>'
  const [block] = bodyOf(p('a', `<w:spacing ${spacing}/>`, font))
  expect(block!.attrs!.lineBox).toMatchObject(expected)
})

it.each([
  ['', 0.27],
  ['<w:spacing w:line="480" w:lineRule="auto"/>', 0.53],
  ['<w:spacing w:line="480" w:lineRule="exact"/>', undefined],
])('has higher lines where numbers of notes stand above them: %s', (spacing, rise) => {
  const number =
    '<w:r><w:rPr><w:vertAlign w:val="superscript"/></w:rPr><w:footnoteReference w:id="2"/></w:r>'
  const font = '<w:rPr><w:rFonts w:ascii="Times New Roman"/></w:rPr>'
  const text = `<w:p><w:pPr>${spacing}</w:pPr><w:r>${font}<w:t>text</w:t></w:r>${number}</w:p>`
  const { attrs } = bodyOf(text)[0]!
  expect(readLineBox(attrs!.lineBox)?.rise).toBe(rise)
})

it('has letters where they are in single lines, in higher ones', () => {
  const baselineIn = (line: number, rule: string) => {
    const font = '<w:rFonts w:ascii="Arial"/><w:sz w:val="40"/>'
    const [block] = bodyOf(p('a', `<w:spacing w:line="${line}" w:lineRule="${rule}"/>`, font))
    return (block!.attrs!.lineBox as LineBox).baseline
  }
  expect(baselineIn(480, 'auto')).toBe(baselineIn(240, 'auto'))
  expect(baselineIn(480, 'exact')).toBeGreaterThan(baselineIn(460, 'exact'))
})

it('gives each line as many of the page’s grid as it reaches into', () => {
  const section = '<w:sectPr><w:docGrid w:type="lines" w:linePitch="312"/></w:sectPr>'
  const heightOf = (text: string, halfPoints: number, spacing = 240) => {
    const line = `<w:spacing w:after="200" w:line="${spacing}" w:lineRule="auto"/>`
    const [block] = bodyOf(p(text, line, `<w:sz w:val="${halfPoints}"/>`) + section)
    return lineHeightOf(block)
  }
  // Of 20.8 px. The grid is made for East Asian letters of 12 pt.
  expect([heightOf('a', 26), heightOf('a', 28), heightOf('字', 24)]).toEqual([20.8, 41.6, 20.8])
  // A heading fits into the room that spacing gives to all lines.
  expect([heightOf('字', 24, 480), heightOf('字', 36, 480)]).toEqual([41.6, 41.6])
})

it('has the lines of each section, and of its tables and boxes, on a grid of its own', () => {
  const grid = (pitch: number) =>
    `<w:sectPr><w:docGrid w:type="lines" w:linePitch="${pitch}"/></w:sectPr>`
  const box = `<w:p><w:r><w:pict><v:rect style="width:200pt;height:200pt"><v:textbox><w:txbxContent>${p('字')}</w:txbxContent></v:textbox></v:rect></w:pict></w:r></w:p>`
  const table = `<w:tbl><w:tr><w:tc>${p('字')}</w:tc></w:tr></w:tbl>`
  const cover = table + box + p('字', grid(600))
  const settings = '<w:compat><w:adjustLineHeightInTable/></w:compat>'
  const blocks = JSON.stringify(bodyOf(cover + p('字').repeat(5) + grid(360), { settings }))
  const heights = Array.from(blocks.matchAll(/"lineBox":\{"height":([\d.]+)/g), ([, px]) =>
    Number(px),
  )
  // The second one is that of the box itself.
  expect(heights).toEqual([40, expect.any(Number), 40, 40, 24, 24, 24, 24, 24])
})

it('has East Asian letters on the grid that the page has for each, but for those that leave it', () => {
  const grid = '<w:sectPr><w:docGrid w:type="linesAndChars" w:charSpace="4096"/></w:sectPr>'
  const text = p('字') + p('字', '', '<w:snapToGrid w:val="0"/>') + p('a')
  expect(marksOf(bodyOf(text + grid))).toEqual(['letter_spacing 1', '', ''])
})

it('leaves as many lines of the page above a paragraph as the file says, or the length that it gives for them', () => {
  const spaceOf = (spacing: string, grid = '') =>
    bodyOf(`${p('字', `<w:spacing ${spacing}/>`)}<w:sectPr>${grid}</w:sectPr>`)[0]?.attrs
      ?.paddingTop
  const grid = '<w:docGrid w:type="lines" w:linePitch="312"/>'
  expect(spaceOf('w:beforeLines="100" w:before="312"')).toBe(20.8)
  expect(spaceOf('w:beforeLines="150"', grid)).toBe(31.2)
  expect(spaceOf('w:beforeLines="150" w:before="0"')).toBe(24)
  expect(spaceOf('w:beforeLines="0" w:before="300"', grid)).toBe(20)
})

it('has lines no higher for a font in which nothing is written', () => {
  // Of 1.33 times its size; lines of the other font have 1.3.
  const fonts = '<w:rFonts w:ascii="Segoe UI" w:eastAsia="宋体"/><w:sz w:val="24"/>'
  const [chinese, both] = bodyOf(p('正文', '', fonts) + p('正文a', '', fonts)).map(lineHeightOf)
  expect(chinese).toBe(20.8)
  expect(both).toBeGreaterThan(21)
})

it('has no line lower than one of the page’s grid, and those in tables on it only where the file says so', () => {
  const section = '<w:sectPr><w:docGrid w:type="lines" w:linePitch="312"/></w:sectPr>'
  const text = p('字', '<w:spacing w:line="120" w:lineRule="auto"/>', '<w:sz w:val="18"/>')
  const inCell = (compat: string) => {
    const settings = `<w:compat>${compat}</w:compat>`
    const table = `<w:tbl><w:tr><w:tc>${text}</w:tc></w:tr></w:tbl>`
    const body = JSON.stringify(bodyOf(table + section, { settings }))
    return Number(/"lineBox":\{"height":([\d.]+)/.exec(body)?.[1])
  }
  expect(lineHeightOf(bodyOf(text + section)[0])).toBe(20.8)
  expect(inCell('<w:adjustLineHeightInTable/>')).toBe(20.8)
  expect(inCell('')).toBeLessThan(10)
})

it('has empty lines as high as their font for East Asian letters where they are meant for these', () => {
  const emptyIn = (hint: string) => {
    const fonts = `<w:rFonts w:ascii="Times New Roman" w:eastAsia="微软雅黑" ${hint}/>`
    const [block] = bodyOf(p('', `<w:rPr>${fonts}<w:sz w:val="20"/></w:rPr>`))
    return lineHeightOf(block)
  }
  const usualLines = undefined
  expect([emptyIn(''), emptyIn('w:hint="eastAsia"')]).toEqual([usualLines, 22.87])
})

it('has letters at the foot of lines that are higher than they need', () => {
  const baselineIn = (points: number) => {
    const [block] = bodyOf(p('a', `<w:spacing w:line="${20 * points}" w:lineRule="exact"/>`))
    return (block!.attrs!.lineBox as LineBox).baseline
  }
  expect(baselineIn(30) - baselineIn(18)).toBeCloseTo(16)
})

itInTestFonts.each([
  ['apart where nothing asks for more', '', 'apart'],
  ['closer from the size on that is named', '<w:kern w:val="20"/>', 'kerned'],
  ['apart below that size', '<w:kern w:val="56"/>', 'apart'],
  ['joined where the text asks for it', '<w14:ligatures w14:val="standard"/>', 'joined'],
])('has letters %s', (_fact, own, fit) => {
  const [paragraph] = bodyOf(p('fit', '', `<w:rFonts w:ascii="Georgia"/><w:sz w:val="24"/>${own}`))
  const font = paragraph?.content?.[0]?.marks?.find(({ _ }) => _ === 'font_family')
  expect(font?.fit).toBe(fit)
})

it('takes Chinese letters from a font that has them where the file names a Latin one', async () => {
  await provideFittedFonts()
  const fontIn = (language: string, font: string) => {
    const fonts = `<w:rFonts w:ascii="Verdana" w:eastAsia="${font}"/>`
    const defaults = `<w:rPr><w:lang w:val="en-US" w:eastAsia="${language}"/></w:rPr>`
    const styles = `<w:docDefaults><w:rPrDefault>${defaults}</w:rPrDefault></w:docDefaults>`
    const [paragraph] = bodyOf(p('字', '', fonts), { styles })
    return paragraph?.content?.[0]?.marks?.find(({ _ }) => _ === 'font_family')?.eastAsia
  }
  expect(fontIn('zh-CN', 'Calibri')).toBe('SimHei')
  expect(fontIn('zh-TW', 'Times New Roman')).toBe('PMingLiU')
})
