/*
 * Runs resize, hide and group commands through a bridge and checks what the row and column queries
 * then report, including for a sheet that doesn't exist.
 */
import { expect, it } from 'vitest'
import {
  createGroupCommand,
  createHiddenCommand,
  createResizeCommand,
} from '../commands/line-commands.ts'
import { createBridge } from '../testing/editable-workbook.ts'

it('knows of each row and column how large it is and whether it shows', async () => {
  const bridge = createBridge()
  await bridge.execCommand(createResizeCommand('sh_1', 'row', 1, 1, [40]))
  await bridge.execCommand(createHiddenCommand('sh_1', true, 'col', 2, 2))
  await bridge.execCommand(createGroupCommand('sh_1', 'row', 1, 2))
  const usual = { hidden: false, outlineLevel: 0, collapse: false }

  const rows = await bridge.getRowInfo('sh_1')
  expect(rows).toHaveLength(8)
  // Indexes count from 0: row 1 is both resized and grouped, row 2 just grouped. Without a height
  // of its own a row has no `h`.
  expect(rows.slice(0, 3)).toEqual([
    usual,
    { ...usual, outlineLevel: 1, h: 40 },
    { ...usual, outlineLevel: 1 },
  ])
  // Columns do get the default width, here 101, even when hidden.
  const cols = await bridge.getColInfo('sh_1')
  expect(cols.slice(1, 3)).toEqual([
    { ...usual, w: 101 },
    { ...usual, hidden: true, w: 101 },
  ])
  expect([await bridge.getRowInfo('gone'), await bridge.getColInfo('gone')]).toEqual([[], []])
})
