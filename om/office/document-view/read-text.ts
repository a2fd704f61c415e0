/** bytes */
const pieceSize = 500_000

/** Like `text()` of a blob, but the page can answer in between. */
export async function readText(blob: Blob): Promise<string> {
  const decoder = new TextDecoder()
  let text = ''
  for (let start = 0; start < blob.size; start += pieceSize) {
    const piece = await blob.slice(start, start + pieceSize).arrayBuffer()
    text += decoder.decode(piece, { stream: true })
  }
  return text + decoder.decode()
}
