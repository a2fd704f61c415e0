/*
 * Raises stored presentations to version 7 as plain JSON, one version at a time. A step that
 * changes something walks the whole tree with handlers picked by node type, then writes its
 * version into the root's `schema`. Version 2 renames nodes and regroups drawing and text styles,
 * version 3 normalises tables, and version 7 gives out ids and converts charts and arrow heads.
 * Later steps build on earlier ones: version 7 looks for `slide_content_container` and `arrow`,
 * which the step to version 2 makes.
 */
import { own } from '#common/own.ts'
import { randomId } from '#common/random-id.ts'
import { isRecord } from '#office/model/values/records.ts'
import { unknownLength } from '../../tables/distribute-column-widths.ts'
import { JsonDocMigrator, type JsonMigration, type StoredDocument } from './json-doc-migrator.ts'
import { migrateChartConfig } from './migrate-chart-config.ts'
import { normalizeJsonTable } from './normalize-json-table.ts'
import { convertFill, convertStroke } from './presentation-drawing-styles.ts'
import {
  childrenOf,
  type JsonNode,
  type JsonNodeHandler,
  type JsonNodeHandlers,
  walkJsonTree,
  withAttrs,
  withContent,
} from './walk-json-tree.ts'

/** Raises presentations of versions 1 to 6 to version 7. */
export class PresentationJsonMigrator extends JsonDocMigrator {
  /**
   * The place in the list counts: the first entry leads from version 1 to 2, the sixth from 6 to
   * 7. The entries that do nothing hold the places between, and they leave `schema` as it was.
   */
  override getMigrators(): readonly JsonMigration[] {
    // Versions 4 to 6 brought presentations nothing new.
    const unchanged: JsonMigration = doc => doc
    return [toVer2, toVer3, unchanged, unchanged, unchanged, toVer7]
  }
}

/**
 * Replaces only the first occurrence and keeps the rest of the type: 'title_instance_shape'
 * becomes 'title_slide_holder_shape'.
 */
const rename =
  (from: string, to: string): JsonNodeHandler =>
  node => ({ ...node, type: String(node.type).replace(from, to) })

const toMasterHolder = rename('_holder', '_master_holder')
const toSlideHolder = rename('_instance', '_slide_holder')

/** Masters and layouts have types of their own for what is in their placeholders. */
const renameByParent =
  (from: string, to: string): JsonNodeHandler =>
  (node, parent) => {
    // Parents are renamed before their children, so this sees the new type: under
    // 'title_master_holder', 'title_holder_shape' becomes 'title_master_holder_shape'. At the root
    // there is no parent, which ends in the error below.
    const parentType = String(parent?.type)
    const owner = ['master', 'layout'].find(name => parentType.includes(name))
    if (owner) return rename(from, `_${owner}_holder${to}`)(node, parent)
    throw new Error(`Invalid parent type ${parentType} of ${node.type}.`)
  }

/**
 * The walk picks a list once, by the old type, and runs all of it. So a rename doesn't keep the
 * handlers after it from running.
 */
const holderShape = [renameByParent('_holder_shape', '_shape'), convertStroke, convertFill]
const holderStyle = [convertTextStyle, renameByParent('_text_style', '_text_block')]
const shape = [convertStroke, convertFill]
const instanceShape = [toSlideHolder, convertStroke, convertFill]
const instanceText = [toSlideHolder, convertTextStyle]

const version2Handlers: JsonNodeHandlers = {
  content_container: node => ({ ...node, type: 'slide_content_container' }),
  title_holder: toMasterHolder,
  sub_title_holder: toMasterHolder,
  body_holder: toMasterHolder,
  page_number_holder: toMasterHolder,
  title_holder_shape: holderShape,
  body_holder_shape: holderShape,
  title_text_style: holderStyle,
  body_text_style: holderStyle,
  text_shape: shape,
  shape,
  line: [convertArrow, convertStroke],
  image: convertStroke,
  chart: convertStroke,
  title_instance: toSlideHolder,
  sub_title_instance: toSlideHolder,
  body_instance: toSlideHolder,
  page_number_instance: toSlideHolder,
  title_instance_shape: instanceShape,
  sub_title_instance_shape: instanceShape,
  body_instance_shape: instanceShape,
  page_number_instance_shape: instanceShape,
  title_instance_text_block: instanceText,
  sub_title_instance_text_block: instanceText,
  body_instance_text_block: instanceText,
  page_number_instance_text_block: instanceText,
}

function toVer2(doc: StoredDocument): StoredDocument {
  return withAttrs(walkJsonTree(doc, version2Handlers), { schema: 2 })
}

/** `align_h` was the vertical alignment, in spite of its name; below 0 it said nothing. */
function convertTextStyle(node: JsonNode): JsonNode {
  const { align_h, padding_left, padding_top, padding_right, padding_bottom, ...attrs } =
    node.attrs ?? {}
  const padding = {
    left: padding_left,
    top: padding_top,
    right: padding_right,
    bottom: padding_bottom,
  }
  // A side that is null still counts as given. Only when all four are undefined is no `padding`
  // written.
  const hasPadding = Object.values(padding).some(side => side !== undefined)
  // An `align_h` of -1 is dropped and 0 is kept. A word is kept too, since it turns into NaN,
  // which is not below 0.
  return {
    ...node,
    attrs: {
      ...attrs,
      ...(align_h != null && !(Number(align_h) < 0) && { vertical_align: align_h }),
      ...(hasPadding && { padding }),
    },
  }
}

function convertArrow(node: JsonNode): JsonNode {
  const path = node.attrs?.path_config
  // Without an arrow type the very same node is returned, so the walk can go on sharing it.
  if (!isRecord(path) || !Object.hasOwn(path, 'arrow-type')) return node
  const { 'arrow-type': arrow, ...path_config } = path
  return withAttrs(node, { arrow, path_config })
}

function toVer3(doc: StoredDocument): StoredDocument {
  return withAttrs(walkJsonTree(doc, { table_box: normalizeTableBox }), { schema: 3 })
}

/** The table stands in the box's only child. */
function normalizeTableBox(box: JsonNode): JsonNode {
  const [holder, ...others] = childrenOf(box)
  const [table, ...rest] = childrenOf(holder ?? {})
  if (!holder || !table) return box
  const transform = box.attrs?.transform
  // A width of -300 counts as 300. One that is missing, unreadable or 0 ends up as `unknownLength`
  // below.
  const boxWidth = isRecord(transform) ? Math.abs(Number(own(transform, 'width'))) : 0
  return withContent(box, [
    withContent(holder, [normalizeJsonTable(table, boxWidth || unknownLength), ...rest]),
    ...others,
  ])
}

function toVer7(doc: StoredDocument): StoredDocument {
  // Children get their ids before the walk comes to them, so a group inside a container is named
  // first and then names its own children. An id that is already there is kept, as others may
  // refer to it.
  const nameChildren: JsonNodeHandler = container =>
    withContent(
      container,
      childrenOf(container).map(child =>
        child.attrs?.id ? child : withAttrs(child, { id: randomId() }),
      ),
    )
  const migrated = walkJsonTree(doc, {
    master_content_container: nameChildren,
    layout_content_container: nameChildren,
    slide_content_container: nameChildren,
    object_group: nameChildren,
    chart: migrateChartConfig,
    line: convertArrowHeads,
  })
  return withAttrs(migrated, { schema: 7 })
}

function convertArrowHeads(node: JsonNode): JsonNode {
  const { arrow, ...attrs } = node.attrs ?? {}
  // From here on `arrow` is dropped: 'both' sets the two heads, 'start' or 'end' one, and any
  // other value none.
  if (arrow == null) return node
  return {
    ...node,
    attrs: {
      ...attrs,
      ...((arrow === 'start' || arrow === 'both') && { arrow_start: 'triangle' }),
      ...((arrow === 'end' || arrow === 'both') && { arrow_end: 'triangle' }),
    },
  }
}
