/*
 * Builds a table style from nothing but its name and the colours of the theme. The number in the
 * name picks a layout by its group of seven and a colour by its place in that group. `shadesOf`
 * derives the strengths of that colour, and the layout turns them into fonts, fills and lines for
 * the parts of a table. Dark styles after the seventh take another path, through `pairedStyle`.
 * Colours travel as "#rrggbb": lines keep that form, while fonts and fills drop the "#".
 */
import type { SheetColors } from '../styles/sheet-colors.ts'
import type { PartLines, PartLook, TableStyle } from './table-style.ts'

/** Numbers of the theme's colours. */
const light = 0
const dark = 1
/**
 * The six accents follow each other from here, so adding to this number reaches the others.
 */
const firstAccent = 4

/** Each look comes in the colour of the text and in the six accents. */
const colorCount = 7

/** One colour of the theme in the strengths that the styles use. */
interface Shades {
  readonly full: string
  readonly deep: string
  readonly middle: string
  readonly soft: string
  readonly faint: string
}

/** The styles that every program knows by name, such as "TableStyleMedium2". */
export function presetTableStyle(name: string, colors: SheetColors): TableStyle | undefined {
  // A name that doesn't match leaves `family` undefined, which ends the search below. The number 0
  // matches the pattern but becomes -1, and is turned away as well.
  const [, family, digits] = /^TableStyle(Light|Medium|Dark)(\d{1,2})$/.exec(name) ?? []
  const number = Number(digits) - 1
  if (!family || number < 0) return undefined
  // "TableStyleMedium9" has the number 8 here: group 1 and colour 1, so the second medium layout
  // in the first accent.
  const group = Math.floor(number / colorCount)
  const shades = shadesOf(number % colorCount, colors)
  const ink = colors.ofTheme(dark)
  const paper = colors.ofTheme(light)
  // A group past the end of the list gives undefined: "TableStyleLight22" has the number 21 and
  // group 3, but there are only groups 0 to 2.
  if (family === 'Light') return lightStyles[group]?.(shades, ink, paper)
  if (family === 'Medium') return mediumStyles[group]?.(shades, ink, paper)
  // Only "TableStyleDark1" takes the grays; 2 to 7 take the shades of the accents.
  if (group === 0) return darkStyle(number === 0 ? grays(colors) : shades, ink, paper)
  // "TableStyleDark8" is pair 0 and "TableStyleDark11" pair 3; from 12 on there is none.
  const pair = number - colorCount
  return pair < pairCount ? pairedStyle(pair, colors) : undefined
}

/** The first colour is that of the text, the others are the accents. */
function shadesOf(index: number, colors: SheetColors): Shades {
  // The pale shades come from the light colour made darker, not from the dark one made lighter.
  // With white as the light colour, -0.35 leaves a luminance of 0.65.
  if (index === 0) {
    return {
      full: colors.ofTheme(dark),
      deep: colors.ofTheme(dark),
      middle: colors.ofTheme(dark, 0.5),
      soft: colors.ofTheme(light, -0.35),
      faint: colors.ofTheme(light, -0.15),
    }
  }
  // Index 1 gives colour 4, the first accent, and index 6 gives colour 9, the last. Without a
  // tint, the accent stays as the theme has it.
  const shade = (tint?: number) => colors.ofTheme(firstAccent + index - 1, tint)
  return {
    full: shade(),
    deep: shade(-0.25),
    middle: shade(0.4),
    soft: shade(0.6),
    faint: shade(0.8),
  }
}

/** Cells in the colour of the text would hide the header, which has it too. */
function grays(colors: SheetColors): Pick<Shades, 'full' | 'deep'> {
  return { full: colors.ofTheme(dark, 0.45), deep: colors.ofTheme(dark, 0.25) }
}

type Preset = (shades: Shades, ink: string, paper: string) => TableStyle

const bold = { b: true } as const
/**
 * Fonts and fills hold six bare digits, so "#ff0000" becomes "ff0000".
 */
const fontOf = (color: string) => ({ c: color.slice(1) })
const boldOf = (color: string) => ({ b: true, c: color.slice(1) }) as const
const fillOf = (color: string) => color.slice(1)
const outline = (color: string): PartLines => ({
  top: color,
  right: color,
  bottom: color,
  left: color,
})
const grid = (color: string): PartLines => ({
  ...outline(color),
  horizontal: color,
  vertical: color,
})
const boldColumns = { firstColumn: { font: bold }, lastColumn: { font: bold } }
/**
 * Only the first stripe of each kind has a look. Every other row or column therefore shows what
 * the whole table has.
 */
const striped = (look: PartLook): TableStyle => ({ firstRowStripe: look, firstColumnStripe: look })

/**
 * The place in the list is the group, so the order matters: numbers 1 to 7, 8 to 14 and 15 to 21.
 */
const lightStyles: readonly Preset[] = [
  ({ full, deep, faint }) => ({
    wholeTable: { font: fontOf(deep), lines: { top: full, bottom: full } },
    headerRow: { font: boldOf(deep), lines: { bottom: full } },
    totalRow: { font: boldOf(deep), lines: { top: full } },
    ...boldColumns,
    ...striped({ fill: fillOf(faint) }),
  }),
  ({ full }, _ink, paper) => ({
    wholeTable: { lines: outline(full) },
    headerRow: { font: boldOf(paper), fill: fillOf(full) },
    totalRow: { font: bold, lines: { top: full } },
    ...boldColumns,
    firstRowStripe: { lines: { top: full, bottom: full } },
    firstColumnStripe: { lines: { left: full, right: full } },
  }),
  ({ full, faint }) => ({
    wholeTable: { lines: grid(full) },
    headerRow: { font: bold, lines: { bottom: full } },
    totalRow: { font: bold, lines: { top: full } },
    ...boldColumns,
    ...striped({ fill: fillOf(faint) }),
  }),
]

/**
 * Four groups, for the numbers 1 to 28, in this order.
 */
const mediumStyles: readonly Preset[] = [
  ({ full, middle, faint }, _ink, paper) => ({
    wholeTable: { lines: { ...outline(middle), horizontal: middle } },
    headerRow: { font: boldOf(paper), fill: fillOf(full) },
    totalRow: { font: bold, lines: { top: full } },
    ...boldColumns,
    ...striped({ fill: fillOf(faint) }),
  }),
  ({ full, soft, faint }, _ink, paper) => {
    const strong = { font: boldOf(paper), fill: fillOf(full) }
    return {
      wholeTable: { fill: fillOf(faint), lines: { horizontal: paper, vertical: paper } },
      headerRow: { ...strong, lines: { bottom: paper } },
      totalRow: { ...strong, lines: { top: paper } },
      firstColumn: strong,
      lastColumn: strong,
      ...striped({ fill: fillOf(soft) }),
    }
  },
  ({ full }, ink, paper) => {
    const strong = { font: boldOf(paper), fill: fillOf(full) }
    return {
      wholeTable: { lines: { top: ink, bottom: ink } },
      headerRow: { ...strong, lines: { top: ink, bottom: ink } },
      totalRow: { lines: { top: ink } },
      firstColumn: strong,
      lastColumn: strong,
      // Gray beside every accent: only the header has its colour.
      ...striped({ fill: 'd9d9d9' }),
    }
  },
  ({ middle, soft, faint }) => ({
    wholeTable: { fill: fillOf(faint), lines: grid(middle) },
    headerRow: { font: bold },
    totalRow: { font: bold, lines: { top: middle } },
    ...boldColumns,
    ...striped({ fill: fillOf(soft) }),
  }),
]

/**
 * The header is filled with the text's colour whatever the accent, so the body needs a different
 * fill to stand apart from it. Just two shades are asked for, as `grays` has no others.
 */
function darkStyle(
  { full, deep }: Pick<Shades, 'full' | 'deep'>,
  ink: string,
  paper: string,
): TableStyle {
  const column = { font: boldOf(paper), fill: fillOf(deep) }
  return {
    wholeTable: { font: fontOf(paper), fill: fillOf(full) },
    headerRow: { font: boldOf(paper), fill: fillOf(ink), lines: { bottom: paper } },
    totalRow: { font: boldOf(paper), fill: fillOf(deep), lines: { top: paper } },
    firstColumn: column,
    lastColumn: column,
    ...striped({ fill: fillOf(deep) }),
  }
}

/** The first pair is the text's colour alone, the other three have two accents each. */
const pairCount = 4

/** Cells in one accent under a header in the next. */
function pairedStyle(pair: number, colors: SheetColors): TableStyle {
  // Pair 1 has cells in accent 1 and a header in accent 2, pair 3 has accents 5 and 6. Pair 0
  // takes index 0 for both, since its own formula would give -1.
  const { soft, faint } = shadesOf(pair === 0 ? 0 : pair * 2 - 1, colors)
  const { full } = shadesOf(pair * 2, colors)
  return {
    wholeTable: { fill: fillOf(faint) },
    headerRow: { font: fontOf(colors.ofTheme(light)), fill: fillOf(full) },
    totalRow: { font: bold, lines: { top: colors.ofTheme(dark) } },
    ...boldColumns,
    ...striped({ fill: fillOf(soft) }),
  }
}
