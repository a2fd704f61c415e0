import { resolve } from 'node:path'
import { projectFolder } from './install.mjs'

/** What an import of a module in `common/pdf-library/` names, written into the PDF library's code. */
export const viewerModule = name =>
  JSON.stringify(resolve(projectFolder, 'common/pdf-library', name))
