/*
 * Tells, for one code point, how it joins its neighbours and whether it is a right-to-left letter,
 * by a search in sorted ranges. Both tables are built at the first question and then kept for all
 * later texts.
 */
import { inCodePointRanges } from '#common/text/code-points.ts'
import { getCharClassRanges, getRightToLeftRanges } from './char-classes.ts'
import { joining } from './script-rules.ts'

/** What a letter's shape depends on, in Arabic and in the scripts that join like it. Most texts never ask. */
function readJoiningSets() {
  return [
    [joining.following, getCharClassRanges('joiningTypeLeft', 'joiningTypeDual')],
    [joining.preceding, getCharClassRanges('joiningTypeRight', 'joiningTypeDual')],
    [joining.transparent, getCharClassRanges('joiningTypeTransparent')],
    [joining.causing, getCharClassRanges('joiningTypeCausing')],
  ] as const
}

let joiningSets: ReturnType<typeof readJoiningSets> | undefined
let rightToLeft: ReturnType<typeof getRightToLeftRanges> | undefined

export function findJoiningClass(code: number): number {
  joiningSets ??= readJoiningSets()
  let found = 0
  // A letter in both of the first two sets gets 1 | 2 = 3; a code in none stays 0.
  for (const [kind, ranges] of joiningSets) if (inCodePointRanges(ranges, code)) found |= kind
  return found
}

export function isRightToLeftLetter(code: number): boolean {
  rightToLeft ??= getRightToLeftRanges()
  return inCodePointRanges(rightToLeft, code)
}
