let context: OffscreenCanvasRenderingContext2D | null | undefined

/** Undefined where there are no canvases off the page. Whoever measures sets the font first. */
export function measuringContext(): OffscreenCanvasRenderingContext2D | undefined {
  if (context === undefined) {
    context =
      typeof OffscreenCanvas === 'undefined' ? null : new OffscreenCanvas(1, 1).getContext('2d')
  }
  return context ?? undefined
}
