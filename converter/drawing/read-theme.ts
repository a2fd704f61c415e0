import type { OfficePackage } from '../container/office-package.ts'
import { makeElement } from '../xml/make-element.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../xml/xml-element.ts'
import { readColor } from './color/read-color.ts'
import type { Theme, ThemeFonts } from './theme.ts'

/** What office programs use for a file that brings no theme along. */
const defaultColors: readonly (readonly [name: string, color: string])[] = [
  ['dk1', '#000000'],
  ['lt1', '#ffffff'],
  ['dk2', '#1f497d'],
  ['lt2', '#eeece1'],
  ['accent1', '#4f81bd'],
  ['accent2', '#c0504d'],
  ['accent3', '#9bbb59'],
  ['accent4', '#8064a2'],
  ['accent5', '#4bacc6'],
  ['accent6', '#f79646'],
  ['hlink', '#0000ff'],
  ['folHlink', '#800080'],
]

/** `phClr` stands for the colour that a shape names along with the style. */
const plainFill = makeElement('a:solidFill', {}, [makeElement('a:schemeClr', { val: 'phClr' })])

/** EMU */
const defaultLineWidths = [9525, 25_400, 38_100]

const defaultTheme: Theme = {
  colors: new Map(defaultColors),
  majorFonts: {},
  minorFonts: {},
  lineStyles: defaultLineWidths.map(w => makeElement('a:ln', { w }, [plainFill])),
  fillStyles: [plainFill, plainFill, plainFill],
}

/** Reads `a:theme`. */
export function readTheme(xml: XmlElement | undefined): Theme {
  const parts = childElement(xml, 'a:themeElements')
  return parts ? readSchemes(parts, defaultTheme) : defaultTheme
}

/** The theme in a part of the file, with the pictures that its styles have. */
export function openTheme(file: OfficePackage, part: string | undefined): Theme {
  if (part === undefined) return defaultTheme
  return { ...readTheme(file.readXml(part)), relationships: file.relationshipsOf(part) }
}

/** Reads `a:themeOverride`: what a part of the file has instead of the file's own theme. */
export function overrideTheme(xml: XmlElement | undefined, theme: Theme): Theme {
  return xml ? { ...theme, ...readSchemes(xml, theme) } : theme
}

function readSchemes(parts: XmlElement, usual: Theme): Theme {
  const [colors, fonts, formats] = ['a:clrScheme', 'a:fontScheme', 'a:fmtScheme'].map(name =>
    childElement(parts, name),
  )
  const stylesIn = (name: string) => elements(childElement(formats, name) ?? noStyles)
  return {
    colors: colors ? readColors(colors, usual) : usual.colors,
    majorFonts: fonts ? readFonts(childElement(fonts, 'a:majorFont')) : usual.majorFonts,
    minorFonts: fonts ? readFonts(childElement(fonts, 'a:minorFont')) : usual.minorFonts,
    lineStyles: formats ? stylesIn('a:lnStyleLst') : usual.lineStyles,
    fillStyles: formats ? stylesIn('a:fillStyleLst') : usual.fillStyles,
    effectStyles: formats ? stylesIn('a:effectStyleLst') : usual.effectStyles,
    backgroundStyles: formats ? stylesIn('a:bgFillStyleLst') : usual.backgroundStyles,
  }
}

const noStyles: XmlElement = { name: '', attributes: {}, children: [] }

function readColors(scheme: XmlElement, usual: Theme): Map<string, string> {
  const colors = new Map(usual.colors)
  for (const name of usual.colors.keys()) {
    const color = readColor(childElement(scheme, `a:${name}`), { theme: defaultTheme })
    if (color) colors.set(name, color.color)
  }
  return colors
}

function readFonts(fonts: XmlElement | undefined): ThemeFonts {
  const face = (name: string) => childElement(fonts, name)?.attributes.typeface || undefined
  const scripts = childrenNamed(fonts, 'a:font').map(
    ({ attributes }) => [attributes.script ?? '', attributes.typeface ?? ''] as const,
  )
  return {
    latin: face('a:latin'),
    eastAsia: face('a:ea'),
    complexScript: face('a:cs'),
    scripts: new Map(scripts.filter(([, typeface]) => typeface)),
  }
}
