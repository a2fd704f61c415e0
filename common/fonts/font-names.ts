/**
 * The four cuts of a family are numbered from 0: normal, bold, italic and both. So these are bits: bold text in a font that is
 * italic by itself has the cut `boldCut | italicCut`.
 */
export const boldCut = 1
export const italicCut = 2

/** What the name of a font says beside its family's. */
export interface FontCut {
  /** in which its usual letters are */
  readonly cut: number
  /** in terms of its family's usual letters; less than 1 for what is called narrow or condensed */
  readonly width: number
}

/** What a font's name means: a family, and which of its letters. */
export interface FontName extends FontCut {
  /** as `fontNameKey` writes it */
  readonly family: string
}

/**
 * Words behind a family's name, in lower case and without spaces. The widths are those that most families have, and
 * somewhat less for the narrowest of them.
 */
const words: readonly (readonly [RegExp, Partial<FontCut>])[] = [
  [/(?:(?:extra|ultra|semi|demi)?bold|demi|black|heavy)$/, { cut: boldCut }],
  [/(?:italic|oblique|it)$/, { cut: italicCut }],
  [/(?:semi|demi)(?:condensed|cond|cn)$/, { width: 0.9 }],
  [/(?:extra|ultra|ext)(?:condensed|cond|cn)$/, { width: 0.68 }],
  [/(?:condensed|cond|cn|narrow|compressed)$/, { width: 0.8 }],
  [/(?:(?:extra|ultra|semi|demi)?light|thin|book|regular|roman|medium)$/, {}],
  // Their makers, and the scripts for which older systems had fonts of their own.
  [/(?:mt|ps|ms|lt|bt|std|pro|nova|cyr|ce|greek|tur|baltic)$/, {}],
]

/** More of them mean nothing. */
const mostWords = 6

/**
 * One key for all ways to write a name, such as "Trebuchet MS", "TrebuchetMS" and "Trebuchet MS (Body)". Japanese names
 * often have wide Latin letters, and those of vertical text begin with @.
 */
export function fontNameKey(name: string): string {
  return name
    .normalize('NFKC')
    .toLowerCase()
    .replace(/\((?:body|headings?)[a-z ]*\)$|^@|[\s-]+/g, '')
}

/**
 * Finds the family of a font like "HelveticaNeue-Light" or "Arial Narrow Bold", as `fontNameKey` writes it. Undefined
 * if there is none that `isFamily` knows.
 */
export function readFontName(
  name: string,
  isFamily: (key: string) => boolean,
): FontName | undefined {
  let family = fontNameKey(name)
  let cut = 0
  let width = 1
  for (let count = 0; count <= mostWords; count++) {
    if (isFamily(family)) return { family, cut, width }
    const found = words.find(([word]) => word.test(family))
    if (!found) return undefined
    family = family.replace(found[0], '')
    cut |= found[1].cut ?? 0
    width *= found[1].width ?? 1
  }
  return undefined
}

/** The cut that a font's name asks for, whether its family is known or not. "Blackadder" asks for none. */
export const cutOf = (name: string): number =>
  (/(?:Bold|bold|Black|Heavy)(?![a-z])/.test(name) ? boldCut : 0) |
  (/Italic|italic|Oblique/.test(name) ? italicCut : 0)

/** Of any font, whether its family is known or not. */
export const isNarrowName = (name: string): boolean => /condensed|narrow|compressed/i.test(name)
