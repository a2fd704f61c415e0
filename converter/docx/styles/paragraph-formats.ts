import type { LineBox } from '#common/text/lines/line-box.ts'
import type { TextLook } from '../../drawing/placed-drawing.ts'
import type { LineHabits } from '../../fonts/font-lines.ts'
import { middleLine } from '../../fonts/line-box.ts'
import type { UsualLook } from '../../measuring/usual-look.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { spacedLine } from '../lines/spaced-line.ts'
import type { NumberingDefinitions } from '../numbering/numbering-definitions.ts'
import type { DocxSettings } from '../settings.ts'
import { type BaseFont, baseFontOf, lineHeightOf } from '../text/run-font.ts'
import type { TextStyle } from '../text/run-format.ts'
import { isDark, type Palette } from './palette.ts'
import {
  overlayParagraph,
  type ParagraphProperties,
  readParagraphProperties,
} from './paragraph-properties.ts'
import { overlayStyle, type RunProperties } from './run-properties.ts'
import type { Style, StyleSheet } from './style-sheet.ts'

/** What a table's style says about the text of some of its cells. */
export interface CellTextStyle {
  /** equal for cells whose text looks the same */
  readonly key: string
  readonly run: RunProperties
  readonly paragraph: ParagraphProperties
}

/** What the engine gives a paragraph of one kind before its own attributes. Lengths are px. */
export interface BaseParagraph {
  readonly font: BaseFont
  readonly lineBox: LineBox
  readonly before: number
  readonly after: number
}

/** The engine has six levels of headings, from 0 for the main ones to this. */
const lastHeading = 5

/** Ordinary paragraphs have no heading level. */
export type HeadingLevel = number | undefined

/** Every paragraph that a link leads to is a heading for the engine, if only of the lowest level. */
export function headingOf({ outlineLevel }: ParagraphProperties, isTarget: boolean): HeadingLevel {
  if (outlineLevel !== undefined && outlineLevel >= 0 && outlineLevel <= lastHeading) {
    return outlineLevel
  }
  return isTarget ? lastHeading : undefined
}

/** pt; editors gave their usual style this size long before tables had styles */
const unchosenSize = 12

interface StyledParagraph {
  readonly properties: ParagraphProperties
  readonly run: RunProperties
}

type ParagraphSettings = LineHabits & Pick<DocxSettings, 'keepsUsualStyleInTables'>

/** Works out what styles make of a paragraph and of the text in it. */
export class ParagraphFormats {
  readonly #styles: StyleSheet
  readonly #numbering: NumberingDefinitions
  readonly #palette: Palette
  readonly #settings: ParagraphSettings
  readonly #styled = new Map<string, StyledParagraph>()
  readonly #textStyles = new Map<string, TextStyle>()
  readonly #bases: readonly BaseParagraph[]
  #usual: UsualLook | undefined

  /** `bases` where they are those of a document around this one. */
  constructor(
    styles: StyleSheet,
    numbering: NumberingDefinitions,
    palette: Palette,
    settings: ParagraphSettings,
    bases?: readonly BaseParagraph[],
  ) {
    this.#styles = styles
    this.#numbering = numbering
    this.#palette = palette
    this.#settings = settings
    const byName = new Map(Array.from(styles.all, style => [style.name, style]))
    const normal = styles.find(undefined, 'paragraph')
    this.#bases = bases ?? [
      this.#baseOf(normal),
      ...Array.from({ length: lastHeading + 1 }, (_, level) =>
        this.#baseOf(byName.get(`heading ${level + 1}`) ?? normal),
      ),
    ]
  }

  /** Normal paragraphs first, then the headings from the highest. */
  get bases(): readonly BaseParagraph[] {
    return this.#bases
  }

  /** What the engine gives paragraphs, for who measures them. */
  get usual(): UsualLook {
    const [normal, ...headings] = this.#bases
    this.#usual ??= { ...normal!, headings }
    return this.#usual
  }

  baseFor(heading: HeadingLevel): BaseParagraph {
    return this.#bases[heading === undefined ? 0 : heading + 1] ?? this.#bases[0]!
  }

  /** All that holds for a paragraph with these own properties (`w:pPr`). */
  propertiesOf(element: XmlElement | undefined, cell?: CellTextStyle): ParagraphProperties {
    const own = readParagraphProperties(element, this.#palette)
    const { properties } = this.#styledParagraph(own.styleId, cell)
    if (!element) return properties
    return this.#add(properties, own, undefined)
  }

  /** Where a style puts its paragraphs, if not into the text's flow. */
  framePlaceOf(styleId: string | undefined): ParagraphProperties['framePlace'] {
    return this.#styledParagraph(styleId, undefined).properties.framePlace
  }

  textStyleOf(
    styleId: string | undefined,
    cell?: CellTextStyle,
    heading?: HeadingLevel,
    { ground, color }: TextLook = {},
  ): TextStyle {
    const onDarkGround = ground !== undefined && ground !== 'none' && isDark(ground)
    const key = `${styleId ?? ''}\n${cell?.key ?? ''}\n${heading ?? ''}\n${onDarkGround}\n${color ?? ''}`
    let style = this.#textStyles.get(key)
    if (!style) {
      style = {
        run: this.#styledParagraph(styleId, cell).run,
        base: this.baseFor(heading).font,
        onDarkGround,
        color,
        formats: new Map(),
      }
      this.#textStyles.set(key, style)
    }
    return style
  }

  #styledParagraph(styleId: string | undefined, cell: CellTextStyle | undefined): StyledParagraph {
    const key = `${styleId ?? ''}\n${cell?.key ?? ''}`
    let styled = this.#styled.get(key)
    if (!styled) {
      styled = this.#applyStyle(this.#styles.find(styleId, 'paragraph'), cell)
      this.#styled.set(key, styled)
    }
    return styled
  }

  #applyStyle(style: Style | undefined, cell: CellTextStyle | undefined): StyledParagraph {
    const { defaultParagraph, defaultRun } = this.#styles
    let properties = cell ? overlayParagraph(defaultParagraph, cell.paragraph) : defaultParagraph
    for (const link of this.#styles.chainOf(style)) {
      properties = this.#add(properties, link.paragraph, link.id)
    }
    const ground = cell ? overlayStyle(defaultRun, cell.run, defaultRun) : defaultRun
    const run = overlayStyle(ground, this.#styles.runOf(style), defaultRun)
    const isUsual = style === this.#styles.find(undefined, 'paragraph')
    if (!cell || !isUsual || this.#settings.keepsUsualStyleInTables) return { properties, run }
    return this.#yieldTo(cell, { properties, run })
  }

  /** What the usual style says without a choice of its author's doesn't hold over the style of a table. */
  #yieldTo(cell: CellTextStyle, { properties, run }: StyledParagraph): StyledParagraph {
    const isSized = run.size === unchosenSize && cell.run.size !== undefined
    const isAligned = properties.align === 'start' && cell.paragraph.align !== undefined
    return {
      properties: isAligned ? { ...properties, align: cell.paragraph.align } : properties,
      run: isSized ? { ...run, size: cell.run.size } : run,
    }
  }

  /** A list's indents hold over what was said before the list was chosen, but not over what comes with it. */
  #add(
    inherited: ParagraphProperties,
    own: ParagraphProperties,
    styleId: string | undefined,
  ): ParagraphProperties {
    if (!own.numbering) return overlayParagraph(inherited, own)
    const below = this.#withoutStopsOfLevel(inherited)
    if (own.numbering.id === '0') {
      const isListed = this.#numbering.find(below.numbering?.id) !== undefined
      const freed = isListed ? { ...below, start: undefined, firstLine: undefined } : below
      return overlayParagraph(freed, own)
    }
    const numbering = { ...below.numbering, ...own.numbering }
    const found = this.#numbering.levelOf(numbering, styleId)
    if (!found) return overlayParagraph(below, own)
    // From here on the level is known, also where the style only names the list.
    const chosen = { ...own, numbering: { id: numbering.id, level: found.index } }
    return overlayParagraph(overlayParagraph(below, found.level.paragraph), chosen)
  }

  /** The tab stops of a list's level are for its own items. Styles that set the same ones again keep them. */
  #withoutStopsOfLevel(properties: ParagraphProperties): ParagraphProperties {
    const { numbering, tabs } = properties
    const ofLevel = this.#numbering.levelOf(numbering, undefined)?.level.paragraph.tabs
    if (!tabs || !ofLevel) return properties
    const others = new Map(
      [...tabs].filter(([place, stop]) => !stop || stop !== ofLevel.get(place)),
    )
    const decimalStops = properties.decimalStops?.filter(place => others.has(place))
    return { ...properties, tabs: others, decimalStops }
  }

  #baseOf(style: Style | undefined): BaseParagraph {
    const { properties, run } = this.#styledParagraph(style?.id, undefined)
    const font = baseFontOf(run, this.#styles.eastAsianFonts)
    const line = properties.line?.rule === 'multiple' ? properties.line : undefined
    return {
      font,
      lineBox: middleLine(spacedLine(lineHeightOf(run, this.#settings), line), {
        size: font.size,
        name: String(font.family.value),
      }),
      before: properties.before ?? 0,
      after: properties.after ?? 0,
    }
  }
}
