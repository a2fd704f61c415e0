/*
 * Turns a gathered paragraph format into one `w:pPr` element. What the format leaves out mostly
 * becomes undefined among the children, while indents and spacing get an element in any case.
 * Borders and ground take the colour table along, since the format holds colours by number.
 * Nothing is stored here, so the same format can be written again.
 */
import { lineSide } from '../../line-side.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { makeBorder } from './border.ts'
import { makeGround } from './ground.ts'
import type { ParagraphFormat, TabStop } from './paragraph-format.ts'

export function makeParagraphProperties(
  format: ParagraphFormat,
  colors: readonly (string | undefined)[],
): XmlElement {
  // `level` counts only together with `list`, and is the first one where no `ilvl` was read.
  const { style, outlineLevel, tabs, list, level = 0, borders } = format
  const alignment = lineSide(format.alignment, format.isRightToLeft)
  // Off and absent come out alike: neither makes an element.
  const flag = (name: string, isOn: boolean | undefined) => (isOn ? makeElement(name) : undefined)
  return makeElement('w:pPr', {}, [
    // The format has all that the style says. The name only tells which neighbours have the same style.
    style ? makeElement('w:pStyle', { 'w:val': `rtf ${style}` }) : undefined,
    format.place && makeElement('w:framePr', format.place),
    alignment ? makeElement('w:jc', { 'w:val': alignment }) : undefined,
    makeIndents(format),
    makeSpacing(format),
    outlineLevel === undefined ? undefined : makeElement('w:outlineLvl', { 'w:val': outlineLevel }),
    flag('w:contextualSpacing', format.joinsStyle),
    flag('w:keepLines', format.keepsTogether),
    flag('w:keepNext', format.keepsWithNext),
    format.partsSingleLines ? makeElement('w:widowControl', { 'w:val': 0 }) : undefined,
    flag('w:pageBreakBefore', format.breaksBefore),
    flag('w:bidi', format.isRightToLeft),
    tabs && makeElement('w:tabs', {}, tabs.map(makeTab)),
    list ? makeNumbering(list, level) : undefined,
    borders && makeBorders(borders, colors),
    makeGround(format, colors),
  ])
}

function makeIndents({ left, right, firstLine }: ParagraphFormat): XmlElement {
  // A negative first line becomes a positive hanging indent: `fi-360` gives `w:hanging` 360 and no
  // `w:firstLine`.
  const hangs = firstLine !== undefined && firstLine < 0
  return makeElement('w:ind', {
    'w:left': left,
    'w:right': right,
    ...(hangs ? { 'w:hanging': -firstLine } : { 'w:firstLine': firstLine }),
  })
}

/**
 * A line spacing of 0 or none writes neither height nor rule. Otherwise the sign moves into the
 * rule: -240 gives 240 `exact`, 240 gives `atLeast`. `isMultiple` goes before the sign, so 360
 * with it is `auto`, one and a half lines.
 */
function makeSpacing(format: ParagraphFormat): XmlElement {
  const { before, after, isBeforeFree, isAfterFree, lineSpacing, isMultiple } = format
  return makeElement('w:spacing', {
    'w:before': before,
    'w:after': after,
    'w:beforeAutospacing': isBeforeFree ? 1 : undefined,
    'w:afterAutospacing': isAfterFree ? 1 : undefined,
    ...(lineSpacing && {
      'w:line': Math.abs(lineSpacing),
      'w:lineRule': isMultiple ? 'auto' : lineSpacing < 0 ? 'exact' : 'atLeast',
    }),
  })
}

function makeTab({ kind, leader, position }: TabStop): XmlElement {
  return makeElement('w:tab', { 'w:val': kind, 'w:leader': leader, 'w:pos': position })
}

/**
 * Needs a list other than 0: `ls0` leaves a paragraph without numbering, as the caller tests for
 * truth.
 */
function makeNumbering(list: number, level: number): XmlElement {
  return makeElement('w:numPr', {}, [
    makeElement('w:ilvl', { 'w:val': level }),
    makeElement('w:numId', { 'w:val': list }),
  ])
}

function makeBorders(
  borders: NonNullable<ParagraphFormat['borders']>,
  colors: readonly (string | undefined)[],
): XmlElement {
  // A side that was named but not described is here too, as an empty border.
  const lines = Object.entries(borders).map(([side, line]) => makeBorder(`w:${side}`, line, colors))
  return makeElement('w:pBdr', {}, lines)
}
