import { joinBytes } from '../../container/join-bytes.ts'
import { imageKindOf } from '../image-kind.ts'
import type { WmfRecord } from './wmf-record.ts'
import { readRecords } from './wmf-to-svg.ts'

const escapeType = 0x0626
const commentEscape = 15
/** "WMFC" */
const copyMark = 0x4346_4d57

/** Where a comment with a piece of the copy has what, in words of two bytes */
const field = { escape: 0, mark: 2, pieceSize: 13, copySize: 17, piece: 19 } as const

/**
 * The same drawing as an enhanced metafile, which programs put into an old one in pieces: it has what that can't, such
 * as colours that let others through. Undefined where it isn't there as a whole.
 */
export function enhancedCopy(bytes: Uint8Array): Uint8Array | undefined {
  const pieces = readRecords(bytes).filter(isPiece)
  const [first] = pieces
  if (!first) return undefined
  const copy = joinBytes(pieces.map(piece => piece.bytes(field.piece, piece.u32(field.pieceSize))))
  return copy.length === first.u32(field.copySize) && imageKindOf(copy) === 'emf' ? copy : undefined
}

const isPiece = (record: WmfRecord): boolean =>
  record.type === escapeType &&
  record.length > field.piece &&
  record.u16(field.escape) === commentEscape &&
  record.u32(field.mark) === copyMark &&
  record.u32(field.pieceSize) <= (record.length - field.piece) * 2
