/**
 * Languages by the lower ten bits of the number that office files have for them, as "407" in "[$-407]"; the upper
 * ones tell the country.
 */
export const languageNumbers: readonly (string | undefined)[] = [
  undefined,
  ...'ar bg ca zh cs da de el en es fi fr he hu is it ja ko nl nb pl pt rm ro ru hr sk sq sv th'.split(
    ' ',
  ),
  ...'tr ur id uk be sl et lv lt tg fa vi hy az eu hsb mk'.split(' '),
  ...'st ts tn ve xh zu af ka fo hi mt se ga yi ms kk ky sw tk uz tt bn pa gu or ta te kn ml'.split(
    ' ',
  ),
  ...'as mr sa mn bo cy km lo my gl'.split(' '),
]
