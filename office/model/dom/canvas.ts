export interface CanvasOptions {
  readonly preferOffscreen?: boolean
  readonly document?: Document
}

export function createCanvas(options: CanvasOptions = {}): HTMLCanvasElement | OffscreenCanvas {
  if (options.preferOffscreen && typeof OffscreenCanvas !== 'undefined') {
    return new OffscreenCanvas(100, 100)
  }
  return (options.document ?? document).createElement('canvas')
}

export function createCanvasRenderingContext2D(
  options: CanvasOptions & { readonly contextAttributes?: CanvasRenderingContext2DSettings } = {},
): CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D | null {
  const canvas = createCanvas(options) as HTMLCanvasElement
  return canvas.getContext('2d', options.contextAttributes)
}

/** Width and height in px. */
export function createHTMLImageElement(
  source: string | null | undefined,
  width: number,
  height: number,
): HTMLImageElement {
  const image = document.createElement('img')
  if (source) image.src = source
  image.style.width = `${width}px`
  image.style.height = `${height}px`
  image.setAttribute('width', String(width))
  image.setAttribute('height', String(height))
  return image
}
