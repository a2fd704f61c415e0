/** Where a list's marker stands, in px from the start of its line. */
export interface MarkerRoom {
  /** that it reaches out before the line; negative where it begins within that */
  readonly textBoxLeft: number
  /** up to the text */
  readonly textBoxRight: number
}

export interface MarkerPlace {
  /** px from the line's start to the text, at least. For a wider marker they grow by a quarter at a time. */
  readonly indent: number
  /** px between a marker that is aligned to the right and the text */
  readonly rightSpace: number
  readonly isAlignedRight: boolean
}

interface MarkerLook {
  /** Roman numbers are to the right by themselves, unless it is "start". */
  readonly align?: string
  readonly format: string
}

export function isMarkerRight({ align, format }: MarkerLook): boolean {
  return align === 'right' || (align !== 'start' && /^(lower|upper)Roman$/.test(format))
}

export function placeMarker(
  width: number,
  { indent, rightSpace, isAlignedRight }: MarkerPlace,
): MarkerRoom {
  if (isAlignedRight) return { textBoxLeft: width + rightSpace - indent, textBoxRight: indent }
  // So that the texts of neighbouring items line up although their numbers differ in width.
  const step = indent ? indent / 4 : 1
  const room = Math.max(indent, Math.ceil(width / step) * step)
  return { textBoxLeft: 0, textBoxRight: Math.ceil(room) }
}
