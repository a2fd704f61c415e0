import { yieldToEventLoop } from '../waiting/event-loop.ts'

/** A data URL of what the blob holds, also outside of the page. The page doesn't stand still meanwhile. */
export function blobAddress(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(blob)
  })
}

/**
 * Points that a browser writes in some ms. For more, `toBlob` doesn't hold up the page, but begins only when the browser has
 * nothing else to do, or a second later.
 */
const fewPoints = 500_000

export async function canvasAddress(canvas: HTMLCanvasElement): Promise<string> {
  if (canvas.width * canvas.height <= fewPoints) {
    await yieldToEventLoop()
    return canvas.toDataURL()
  }
  const picture = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve))
  if (!picture) throw new Error(`A canvas of ${canvas.width} × ${canvas.height} gives no picture.`)
  return blobAddress(picture)
}
