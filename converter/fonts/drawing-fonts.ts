import { drawnFont } from '#common/fonts/drawn-font.ts'
import { fileFonts } from '#common/fonts/file-fonts.ts'
import { fitFont } from '#common/fonts/fitted-fonts.ts'
import { fittedRules } from '#common/fonts/font-rules.ts'
import { isGenericFamily } from '#common/fonts/generic-families.ts'

const families = /(font-family(?::|="))([^";}]*)/g
const namesNoFont = (family: string) => family === 'inherit' || isGenericFamily(family)

/** Whether it is among the fonts that the file brings along, and small enough to go with each drawing. */
const hasOwnRule = (name: string): boolean => {
  const own = fileFonts.get(name.toLowerCase())
  return own !== undefined && fittedRules.has(own.family.toLowerCase())
}

/** A drawing with the fonts that stand in for those it names: browsers give a picture none of the page's own. */
export function withFittedFonts(svg: string): string {
  const rules = new Set<string>()
  const addRule = (name: string) => {
    const rule = fitFont(name) && fittedRules.get(name.toLowerCase())
    if (rule) rules.add(rule)
  }
  const named = svg.replace(families, (whole, start: string, list: string) => {
    const names = list.split(',').map(family => family.replaceAll("'", '').trim())
    const own = names.filter(name => name && !namesNoFont(name))
    // Fonts of the file are drawn under names of their own, whose rules come below.
    for (const name of own) if (!hasOwnRule(name)) addRule(name)
    const drawn = own.length === 1 ? drawnFont(own[0]!) : own[0]
    if (!drawn || drawn === own[0]) return whole
    addRule(drawn)
    const rest = names.filter(namesNoFont)
    return `${start}${[...own, drawn]
      .map(name => `'${name}'`)
      .concat(rest)
      .join(', ')}`
  })
  const style = Array.from(rules).join('')
  return (style && named.replace(/<svg [^>]*>/, root => `${root}<style>${style}</style>`)) || named
}
