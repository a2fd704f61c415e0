/** px, each way. A canvas off the screen has to be told its size, though it makes no difference to the measuring of text. */
const offscreenSize = 100

export interface CanvasOptions {
  readonly preferOffscreen?: boolean
  readonly document?: Document
}

export function createCanvas(options: CanvasOptions = {}): HTMLCanvasElement | OffscreenCanvas {
  if (options.preferOffscreen && typeof OffscreenCanvas !== 'undefined') {
    return new OffscreenCanvas(offscreenSize, offscreenSize)
  }
  return (options.document ?? document).createElement('canvas')
}

export function createCanvasRenderingContext2D(
  options: CanvasOptions & { readonly contextAttributes?: CanvasRenderingContext2DSettings } = {},
): CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D | null {
  // TypeScript can't call `getContext` on a union of both kinds.
  const canvas = createCanvas(options) as HTMLCanvasElement
  return canvas.getContext('2d', options.contextAttributes)
}

/** The address of what is painted. Undefined in browsers that guard against fingerprinting by refusing it. */
export function pngAddress(canvas: HTMLCanvasElement): string | undefined {
  try {
    return canvas.toDataURL('image/png')
  } catch {
    return undefined
  }
}
