import { fitFont, fittedRules } from '#common/fonts/fitted-fonts.ts'

/** A drawing with the fonts that stand in for those it names: browsers give a picture none of the page's own. */
export function withFittedFonts(svg: string): string {
  const names = new Set<string>()
  for (const [, families = ''] of svg.matchAll(/font-family(?::|=")([^";]*)/g)) {
    for (const family of families.split(',')) names.add(family.replaceAll("'", '').trim())
  }
  const rules = Array.from(
    names,
    name => (fitFont(name) && fittedRules.get(name.toLowerCase())) || '',
  )
  const style = rules.join('')
  return (style && svg.replace(/<svg [^>]*>/, root => `${root}<style>${style}</style>`)) || svg
}
