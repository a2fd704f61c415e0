/*
 * Derives a presentation schema from the base test schema and offers short builders for its JSON.
 * The type classes carry property names, by which code can ask for a kind of node without its node
 * name, and the custom node classes answer what the selection interfaces ask of a presentation.
 * `slide`, `box`, `tableBox` and `group` only make descriptions, which nest in each other;
 * `slideShow` turns them into nodes and updates their state.
 */
import { AttrSpec } from '../attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '../attrs/attr-values.ts'
import { Node } from '../nodes/node.ts'
import type { NodeJson } from '../nodes/node-json.ts'
import { RootNode } from '../nodes/root-node.ts'
import { EditableType } from '../schema/editable-type.ts'
import type { NodeClass } from '../schema/node-type.ts'
import { NonEditableType } from '../schema/non-editable-type.ts'
import type {
  MemberVisitor,
  ObjectGroup,
  PresentationRoot,
  TableBox,
} from '../selection/presentation-parts.ts'
import { testSchema } from './test-schema.ts'
import { tableTypes } from './test-tables.ts'

/**
 * A small vocabulary of presentations: slides with boxes, groups and pictures, and their masters.
 */

class SlidesRoot extends RootNode implements PresentationRoot {
  getMasterOffset(): number {
    return this.queryOffset('/master_container/master')
  }

  /**
   * The schema below has no layouts, and not-a-number is the offset of something that isn't there.
   */
  getLayoutOffset(): number {
    return Number.NaN
  }
}

class GroupNode extends Node implements ObjectGroup {
  /**
   * Groups inside this group are visited too, since their type carries both names,
   * `FloatingObject` and `ObjectGroup`.
   */
  forEachFloating<R>(visit: MemberVisitor<R>): R | undefined {
    this.descendants((node, offset) => {
      if (node.is('FloatingObject')) visit(node, offset)
    })
    return undefined
  }

  /**
   * Takes what `forEachFloating` finds and passes over the groups. If a group holds a box and an
   * inner group with one more box, that walk meets three nodes and this one visits two.
   */
  forEachBox<R>(visit: MemberVisitor<R>): R | undefined {
    this.forEachFloating((node, offset) => {
      if (!node.is('ObjectGroup')) visit(node, offset)
    })
    return undefined
  }
}

class TableHolderNode extends Node implements TableBox {
  /**
   * Child 0 is there in a valid box, because `table_box` takes exactly one `table_block`. The
   * offset counts from the start of the box's content, hence 0.
   */
  getTextBlockData() {
    return { node: this.child(0), offset: 0 }
  }
}

/**
 * Base of the types that can be selected as a whole and that a selection can't leave. Mere
 * wrappers, such as the content container and the table block, extend `EditableType` directly and
 * take neither answer from here.
 */
class SelectableType extends EditableType {
  override get selectable(): boolean {
    return true
  }

  override get canSelectionLeave(): boolean {
    return false
  }
}

class SlideType extends SelectableType {
  static override getSelfPropertyName(): readonly string[] {
    return ['AbstractSlide', 'Slide']
  }

  override get attrs(): AttrMap {
    return { id: new AttrSpec({ default: '' }) }
  }
}

class MasterType extends SelectableType {
  static override getSelfPropertyName(): readonly string[] {
    return ['AbstractSlide', 'Master']
  }
}

class SlideContainerType extends SelectableType {
  static override getSelfPropertyName(): readonly string[] {
    return ['AbstractSlideContainer', 'SlideContainer']
  }
}

class MasterContainerType extends EditableType {
  static override getSelfPropertyName(): string {
    return 'AbstractSlideContainer'
  }
}

class ContentContainerType extends EditableType {
  static override getSelfPropertyName(): string {
    return 'ContentContainer'
  }
}

class BoxType extends SelectableType {
  static override getSelfPropertyName(): readonly string[] {
    return ['FloatingObject', 'WithTextBox']
  }
}

class TableBoxType extends BoxType {
  static override getSelfPropertyName(): readonly string[] {
    return ['TableBox']
  }

  override get Node(): NodeClass {
    return TableHolderNode
  }
}

class TableBlockType extends EditableType {
  static override getSelfPropertyName(): string {
    return 'TableBlock'
  }
}

class GroupType extends SelectableType {
  static override getSelfPropertyName(): readonly string[] {
    return ['FloatingObject', 'ObjectGroup']
  }

  override get Node(): NodeClass {
    return GroupNode
  }
}

class SettingsType extends NonEditableType {
  override get attrs(): AttrMap {
    return { sections: AttrSpec.createOptional() }
  }
}

/**
 * The rule of `doc` names three children without `*` or `+`: exactly one of each, in this order,
 * which `slideShow` has to follow. Paragraphs and text come from the copied schema.
 */
const schema = testSchema.copy({
  name: 'presentation',
  nodes: {
    doc: {
      // The function is given the type class that the copied schema has and extends it, so the
      // root type keeps its other behaviour and changes only its node class.
      type: Root =>
        class extends Root {
          override get Node(): NodeClass {
            return SlidesRoot
          }
        },
      content: 'settings slide_container master_container',
    },
    settings: { type: SettingsType },
    slide_container: { type: SlideContainerType, content: 'slide*' },
    master_container: { type: MasterContainerType, content: 'master*' },
    master: { type: MasterType, content: 'content_container' },
    slide: { type: SlideType, content: 'content_container' },
    content_container: { type: ContentContainerType, content: 'object*' },
    box: { type: BoxType, content: 'paragraph*' },
    group: { type: GroupType, content: 'object+' },
    table_box: { type: TableBoxType, content: 'table_block' },
    table_block: { type: TableBlockType, content: 'table' },
    ...tableTypes,
  },
  groups: { object: ['box', 'group', 'table_box'] },
})

/** Settings at 0, the slides from 2 on, and after them two masters without content. */
export function slideShow(slides: readonly NodeJson[], settings?: AttrValues): RootNode {
  const master = { type: 'master', content: [{ type: 'content_container' }] }
  // The settings take up place 0 and the slide container opens at 1, so its first slide begins at
  // 2.
  const root = schema.nodeFromJSON({
    type: 'doc',
    content: [
      { type: 'settings', ...(settings && { attrs: settings }) },
      { type: 'slide_container', content: slides },
      { type: 'master_container', content: [master, master] },
    ],
  })
  if (!(root instanceof RootNode)) throw new Error('The document type makes other nodes.')
  return root.updateState()
}

export function slide(id: string, ...content: readonly NodeJson[]): NodeJson {
  // A slide takes exactly one content container, so the objects go in there and not into the slide
  // itself.
  return { type: 'slide', attrs: { id }, content: [{ type: 'content_container', content }] }
}

export function box(...content: readonly NodeJson[]): NodeJson {
  return { type: 'box', content }
}

export function tableBox(content: NodeJson): NodeJson {
  return { type: 'table_box', content: [{ type: 'table_block', content: [content] }] }
}

export function group(...content: readonly NodeJson[]): NodeJson {
  // The rule `object+` asks for at least one member, unlike that of a box, which may be empty.
  return { type: 'group', content }
}
