import { defineComponent } from 'vue'
import { BaseViewHandler } from '#om/framework/handlers/base-view-handler.ts'
import { BaseItem } from '../items/base-item.ts'

// A file type for tests. Its preview is the text of the file; "broken.xyz" has none.

export class Item extends BaseItem {
  protected override async _handlePreview(): Promise<string | null> {
    const content = await this.fetchPreview()
    return content && this.getFileName() !== 'broken.xyz' ? content.text() : null
  }
}

export class ViewHandler extends BaseViewHandler {}

export const ItemView = defineComponent(() => () => <p class="test-view">the view</p>)
