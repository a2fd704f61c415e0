import { createCopiedCanvas } from '#common/copying/copied-canvas.ts'
import { canvasAddress } from '#common/pictures/blob-address.ts'
import { drawInTiles } from '#common/pictures/draw-in-tiles.ts'

/** Most programs take no SVG from the clipboard: gives the address of a PNG instead. Other pictures keep theirs. */
export async function flattenPicture(url: string): Promise<string> {
  if (!url.startsWith('data:image/svg+xml')) return url
  const image = new Image()
  image.src = url
  await image.decode()
  const { naturalWidth: width, naturalHeight: height } = image
  const { canvas } = createCopiedCanvas({ width, height })
  const place = { x: 0, y: 0, width: canvas.width, height: canvas.height }
  await drawInTiles(canvas.getContext('2d')!, image, place)
  return canvasAddress(canvas)
}
