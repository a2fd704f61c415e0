/** A data URL of what the blob holds, also outside of the page. The page doesn't stand still meanwhile. */
export function blobAddress(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(blob)
  })
}

export async function canvasAddress(canvas: HTMLCanvasElement): Promise<string> {
  const picture = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve))
  if (!picture) throw new Error(`A canvas of ${canvas.width} × ${canvas.height} gives no picture.`)
  return blobAddress(picture)
}
