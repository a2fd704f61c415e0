/** A line between two columns; px from the corner of the page's text */
export interface ColumnLine {
  readonly left: number
  readonly top: number
  readonly height: number
}

/** Draws them behind the text. `content` is as wide as the page, and `margin` px of that are beside its text. */
export function drawColumnLines(
  content: HTMLElement,
  lines: readonly ColumnLine[],
  margin: number,
): void {
  const ground = lines.map(({ left, top, height }) => {
    const place = `${Math.round(margin + left)}px ${top}px / 1px ${height}px`
    return `linear-gradient(#000, #000) ${place} no-repeat`
  })
  content.style.background = ground.join(', ')
}
