import {
  childElement,
  childrenNamed,
  descendant,
  elements,
  type XmlElement,
} from '../xml/xml-element.ts'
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

const defaultTheme: Theme = { colors: new Map(defaultColors), majorFonts: {}, minorFonts: {} }

/** Reads `a:theme`. */
export function readTheme(xml: XmlElement | undefined): Theme {
  const parts = childElement(xml, 'a:themeElements')
  if (!parts) return defaultTheme
  const colors = new Map(defaultColors)
  for (const [name] of defaultColors) {
    const color = readColor(descendant(parts, 'a:clrScheme', `a:${name}`), { theme: defaultTheme })
    if (color) colors.set(name, color.color)
  }
  const stylesIn = (name: string) => {
    const list = descendant(parts, 'a:fmtScheme', name)
    return list ? elements(list) : []
  }
  return {
    colors,
    majorFonts: readFonts(descendant(parts, 'a:fontScheme', 'a:majorFont')),
    minorFonts: readFonts(descendant(parts, 'a:fontScheme', 'a:minorFont')),
    lineStyles: stylesIn('a:lnStyleLst'),
    fillStyles: stylesIn('a:fillStyleLst'),
    effectStyles: stylesIn('a:effectStyleLst'),
    backgroundStyles: stylesIn('a:bgFillStyleLst'),
  }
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
