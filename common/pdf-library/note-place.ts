/** In percent of the page, from its upper left corner. */
export type PageBox = readonly [left: number, top: number, right: number, bottom: number]

type Place = Pick<CSSStyleDeclaration, 'left' | 'top' | 'right' | 'bottom'>

/** The style sheet lets notes be as wide as that, in percent of the page like all lengths here. */
const widest = 45
const gap = 1
/** From here on down, a note ends where its sign does instead of beginning there. */
const lowerPart = 70

/** Puts an open note beside its sign or the words that it is about, where it has room: nothing shows beyond the page. */
export function placeNote(style: Place, [left, top, right, bottom]: PageBox): void {
  const percent = (share: number) => `${share}%`
  const isBeside = right + gap + widest <= 100 || left - gap >= widest
  if (right + gap + widest <= 100) style.left = percent(right + gap)
  else if (isBeside) style.right = percent(100 - left + gap)
  else style.left = percent(Math.max(0, Math.min(left, 100 - widest)))
  if (top < lowerPart) style.top = percent(isBeside ? top : bottom + gap)
  else style.bottom = percent(isBeside ? 100 - bottom : 100 - top + gap)
}
