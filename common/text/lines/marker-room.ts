/** Where a list's marker stands, in px from the start of its line. */
export interface MarkerRoom {
  /** by how much the marker begins before the line does; negative where it begins within the line */
  readonly textBoxLeft: number
  /** where the text beside the marker begins */
  readonly textBoxRight: number
}

export interface MarkerPlace {
  /** px from the line's start to the text, at least. A wider marker gets as many quarters of them more as it needs. */
  readonly indent: number
  /** px between a marker that is aligned to the right and the text */
  readonly rightSpace: number
  readonly isAlignedRight: boolean
}

interface MarkerLook {
  /** "right" or "start". Without it, Roman numbers are aligned to the right, and all others to the start. */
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
