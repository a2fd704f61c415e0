import { emfCommands } from './emf-commands.ts'
import { EmfRecord } from './emf-record.ts'
import { Painter } from './painter.ts'

const endType = 14
const commentType = 70
const clipToBoxType = 30
/** "EMF+" begins the comments that hold commands of the newer kind. */
const newerCommands = 0x2b46_4d45
/** The newer command after which a program draws with the older ones itself. */
const drawsWithOlder = 0x4004

/** Undefined for a drawing that holds only commands of the newer kind, which aren't read. */
export function emfToSvg(bytes: Uint8Array): string | undefined {
  const header = new EmfRecord(bytes, 0)
  const size = header.point(72)
  const millimeters = header.point(80)
  const pixelsPerMm = { x: size.x / millimeters.x || 4, y: size.y / millimeters.y || 4 }
  const painter = new Painter({ pixelsPerMm, viewportSize: size, mode: 1 })
  let hasNewerCommands = false
  // What follows newer commands repeats them for programs that don't know these, and mixes the units of clips.
  let isRepeated = false
  for (let at = header.size; at + 8 <= bytes.length; ) {
    const record = new EmfRecord(bytes, at)
    if (record.type === endType || record.size < 8) break
    try {
      if (record.type === commentType && record.holds(12, newerCommands)) {
        hasNewerCommands = true
        isRepeated = lastNewerCommand(record) !== drawsWithOlder
      }
      if (isRepeated && record.type === clipToBoxType) painter.clipToWidestBox(record.box(8))
      else emfCommands.get(record.type)?.(painter, record)
    } catch (error) {
      // One broken record doesn't spoil the others, but a drawing that grew too large stays so.
      if (!(error instanceof RangeError)) throw error
    }
    at += record.size
  }
  if (painter.drawing.isEmpty && hasNewerCommands) return undefined

  // The frame is in hundredths of a millimeter; some programs leave it out.
  const frame = header.box(24)
  const hasFrame = frame.right > frame.left && frame.bottom > frame.top
  const view = hasFrame
    ? {
        left: (frame.left / 100) * pixelsPerMm.x,
        top: (frame.top / 100) * pixelsPerMm.y,
        right: (frame.right / 100) * pixelsPerMm.x,
        bottom: (frame.bottom / 100) * pixelsPerMm.y,
      }
    : header.box(8)
  const pixelsPerInch = 96
  return painter.drawing.toText(view, {
    width: ((view.right - view.left) / pixelsPerMm.x / 25.4) * pixelsPerInch,
    height: ((view.bottom - view.top) / pixelsPerMm.y / 25.4) * pixelsPerInch,
  })
}

/** Its type; 0 without any. */
function lastNewerCommand(comment: EmfRecord): number {
  let type = 0
  let size = 12
  for (let at = 16; at + 12 <= comment.size && size >= 12; at += size) {
    type = comment.u16(at)
    size = comment.u32(at + 4)
  }
  return type
}
