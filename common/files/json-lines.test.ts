/*
 * Sends values through `writeJsonLines` and back through `readJsonLines`, with `JSON.parse` as the
 * measure of what should come out. Further cases give the reader hand-written lines: keys named
 * `__proto__`, and texts that it must reject.
 */
import { expect, it } from 'vitest'
import { readJsonLines, writeJsonLines } from './json-lines.ts'

/**
 * 1680 characters, so 100 rows are well above the 50,000 at which a container is split into lines.
 * As one text a thousand times as long, it makes a line that the reader's first piece of 500,000
 * bytes can't hold.
 */
const note = 'a "line"\nand brackets {[, ü, a backslash \\'.repeat(40)
const rows = (count: number) => Array.from({ length: count }, (_, row) => ({ row, note }))

it.each<[string, unknown]>([
  ['short', { list: [1, -2.5e-3, true, null, [], {}], text: note, 'a "key"': undefined }],
  [
    'long',
    { before: 1, rows: rows(3000), none: [], sheet: { cells: { ...rows(200) }, after: {} } },
  ],
  ['long lists', [rows(100), [rows(100), [undefined, note]], rows(1)]],
  ['a long text', [note.repeat(1000)]],
])('reads what was written, as JSON does: %s', async (_, value) => {
  const pieces = [...writeJsonLines(value)]
  const text = new Blob(['{\n"data":', ...pieces, ',"success":true\n}'])
  const expected = { data: JSON.parse(JSON.stringify(value)), success: true }
  expect(JSON.parse(await text.text())).toEqual(expected)
  const lines: string[] = []
  expect(
    await readJsonLines(
      text,
      () => true,
      line => lines.push(line),
    ),
  ).toEqual(expected)
  expect(lines.join('')).toBe(await text.text())
  expect(await readJsonLines(text, () => false)).toBeUndefined()
})

it('never lets a key reach the prototype', async () => {
  // The key comes once within a line of members and once as the opening of a container, as both
  // ways must define it as an own key.
  const text = `{\n"__proto__":{"isAdmin":true},"b":1\n,"__proto__":{\n"isAdmin":true\n}\n}`
  const value = (await readJsonLines(new Blob([text]), () => true)) as { isAdmin?: true }
  expect(value.isAdmin).toBe(undefined)
  expect(Object.keys(value).sort()).toEqual(['__proto__', 'b'])
})

// In turn: a container left open, no value, one closing too many, two values, and a bracket that
// doesn't match.
it.each(['{\n"a":1', '', '{\n}\n}', '1,2', '{"a":1]'])('refuses %j', async text => {
  await expect(readJsonLines(new Blob([text]), () => true)).rejects.toThrow(SyntaxError)
})
