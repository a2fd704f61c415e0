import { canvasAddress } from '#common/pictures/blob-address.ts'
import { drawInTiles } from '#common/pictures/draw-in-tiles.ts'
import { fitPixelRatio } from '#common/pictures/fit-pixel-ratio.ts'

/** pixels of the PNG for each px of the drawing, which may be shown larger where it is pasted */
const wantedScale = 2

/** Most programs take no SVG from the clipboard: gives the address of a PNG instead. Other pictures keep theirs. */
export async function flattenPicture(url: string): Promise<string> {
  if (!url.startsWith('data:image/svg+xml')) return url
  const image = new Image()
  image.src = url
  await image.decode()
  const { naturalWidth: width, naturalHeight: height } = image
  const scale = fitPixelRatio({ width, height }, wantedScale)
  const canvas = document.createElement('canvas')
  canvas.width = Math.ceil(width * scale)
  canvas.height = Math.ceil(height * scale)
  const place = { x: 0, y: 0, width: canvas.width, height: canvas.height }
  await drawInTiles(canvas.getContext('2d')!, image, place)
  return canvasAddress(canvas)
}
