import { parseUrl } from '#common/markup/parse-url.ts'
import { readRules } from './style-rules.ts'

/** The text of every font-face rule, its addresses made absolute so that it works in any page. */
export function extractCSSFontFaceRulesText(sheets: Iterable<CSSStyleSheet>): string {
  const texts: string[] = []
  for (const sheet of sheets) {
    const base = sheet.href ?? sheet.ownerNode?.ownerDocument?.baseURI ?? globalThis.location.href
    for (const rule of readRules(sheet)) {
      if (rule.type === CSSRule.FONT_FACE_RULE) texts.push(withAbsoluteUrls(rule.cssText, base))
    }
  }
  return texts.join('\n')
}

/** Browsers write every address of a rule in double quotes, however the style sheet has it. */
function withAbsoluteUrls(css: string, base: string): string {
  return css.replace(/url\("([^"]*)"\)/g, (reference, address: string) => {
    const url = parseUrl(address, base)
    return url ? `url("${url.href}")` : reference
  })
}

/** Waits for all of them, whether they load or not. */
export async function loadFontFaces(fontFaces: Iterable<FontFace>): Promise<void> {
  await Promise.allSettled(Array.from(fontFaces, face => face.load()))
}
