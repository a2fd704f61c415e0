/*
 * Lets item classes name scripts to load and checks, through handlePreview, that these ran before
 * the type's own handler.
 */
import { expect, it } from 'vitest'
import { ItemType } from '../types/item-type.ts'
import { BaseItem } from './base-item.ts'

const record = { id: '1', name: 'a.txt', size: 5 }
const page = window as unknown as { order?: string }
const script = (code: string) => `data:text/javascript,${encodeURIComponent(code)}`

it("runs a type's scripts in their order, once, before the preview is handled", async () => {
  class ScriptedItem extends BaseItem {
    static override readonly type = ItemType.TEXT
    static async getExternalResources() {
      // The second script appends to what the first one set, so only the right order gives "ab".
      return { jsFiles: [script('window.order = "a"'), script('window.order += "b"')] }
    }
    protected override async _handlePreview() {
      return page.order
    }
  }
  expect(await new ScriptedItem(record).handlePreview()).toBe('ab')
  // Scripts that ran again for the second item would overwrite this with "ab".
  page.order = 'kept'
  expect(await new ScriptedItem(record).handlePreview()).toBe('kept')
})

it('tries again after a failed load', async () => {
  let loads = 0
  class UnluckyItem extends BaseItem {
    /**
     * Loads are remembered per type for the whole module, so this test needs another type than the
     * one above.
     */
    static override readonly type = ItemType.IMG
    static async getExternalResources() {
      loads += 1
      // Only the first load names a script that can't be had. Its failure gives a null preview and
      // must not be remembered, or the second item would fail too.
      return { jsFiles: loads === 1 ? ['/missing/script.js?404'] : [] }
    }
    protected override async _handlePreview() {
      return 'shown'
    }
  }
  expect(await new UnluckyItem(record).handlePreview()).toBe(null)
  expect(await new UnluckyItem(record).handlePreview()).toBe('shown')
})
