import { joinBytes } from '../../container/join-bytes.ts'
import { imageKindOf } from '../image-kind.ts'
import type { WmfRecord } from './wmf-record.ts'
import { readRecords } from './wmf-to-svg.ts'

const escapeType = 0x0626
const commentEscape = 15
/** "WMFC" */
const copyMark = 0x4346_4d57

/**
 * The same drawing as an enhanced metafile, which programs put into an old one in pieces: it has what that can't, such
 * as colours that let others through. Undefined where it isn't there as a whole.
 */
export function enhancedCopy(bytes: Uint8Array): Uint8Array | undefined {
  const pieces = readRecords(bytes).filter(isPiece)
  const [first] = pieces
  if (!first) return undefined
  const copy = joinBytes(pieces.map(piece => piece.bytes(19, piece.u32(13))))
  return copy.length === first.u32(17) && imageKindOf(copy) === 'emf' ? copy : undefined
}

const isPiece = (record: WmfRecord): boolean =>
  record.type === escapeType &&
  record.length > 19 &&
  record.u16(0) === commentEscape &&
  record.u32(2) === copyMark &&
  record.u32(13) <= (record.length - 19) * 2
