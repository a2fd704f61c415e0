// Opens every sample document in the built viewer and fails when one does not end as
// samples/outcomes.json says: "shown", or the text of the fallback panel.
import { readFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { projectFolder } from './install.mjs'
import { shootFiles } from './shoot-files.mjs'

const folder = join(projectFolder, 'samples')
const outcomes = JSON.parse(await readFile(join(folder, 'outcomes.json'), 'utf8'))
const files = Object.keys(outcomes).map(name => join(folder, name))

let passed = 0
await shootFiles(files, {
  wait: 30,
  size: { width: 390, height: 844 },
  report(record) {
    const name = basename(record.file)
    const outcome = record.outcome === 'fallback' ? record.reason : record.outcome
    const good = outcome === outcomes[name] && record.errors.length === 0
    if (good) passed++
    console.log(`${good ? 'ok  ' : 'FAIL'} ${name}: ${outcome} in ${record.ms} ms`)
    if (!good) console.log(`     expected: ${outcomes[name]}`, record.errors.join('\n     '))
  },
})
const failed = files.length - passed
console.log(`samples: ${passed} passed, ${failed} failed`)
process.exit(failed ? 1 : 0)
