/** A line between two columns; px from the corner of the page's text */
export interface ColumnLine {
  readonly left: number
  readonly top: number
  readonly height: number
}

/** Draws them behind the text that the container holds, which stands `margin` px from the page's left edge. */
export function drawColumnLines(
  container: Element,
  lines: readonly ColumnLine[],
  margin: number,
): void {
  // As wide as the page
  const content = container.closest<HTMLElement>('.orli-o-doc-pm-page-content')!
  const ground = lines.map(({ left, top, height }) => {
    const place = `${Math.round(margin + left)}px ${top}px / 1px ${height}px`
    return `linear-gradient(#000, #000) ${place} no-repeat`
  })
  content.style.background = ground.join(', ')
}
