import { isOfficeArchive } from '#common/is-office-archive.ts'
import { isPdf } from '#common/is-pdf.ts'
import { formatOfEnding } from '#common/office-endings.ts'

/** Bytes: all that tells one kind from another */
const looked = 1024

/**
 * The ending that a file should have, if its content is of a known kind and `named` is of none that fits. Each
 * reader of office files takes the others, too.
 */
export async function findRightExtension(file: Blob, named: string): Promise<string | undefined> {
  const bytes = new Uint8Array(await file.slice(0, looked).arrayBuffer())
  if (isPdf(bytes)) return named === 'pdf' ? undefined : 'pdf'
  if (formatOfEnding(named)) return undefined
  if (String.fromCharCode(...bytes.subarray(0, 5)) === '{\\rtf') return 'rtf'
  return isOfficeArchive(bytes) ? 'docx' : undefined
}
