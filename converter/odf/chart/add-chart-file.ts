import type { BuiltPackage } from '../../container/built-package.ts'
import { openPackage } from '../../container/open-package.ts'
import { Media } from '../media.ts'

/** Writes the chart that an OpenDocument file consists of as the part `target` of `file`; false for other files. */
export function addChartFile(bytes: Uint8Array, file: BuiltPackage, target: string): boolean {
  // Its parts stand in no folder.
  return new Media(openPackage(bytes, file.budget), file).addChartPart('', target)
}
