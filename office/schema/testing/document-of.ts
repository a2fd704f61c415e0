import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { RootNode } from '#office/model/nodes/root-node.ts'
import { documentSchema } from '../spec/document.ts'

/** A new document with these blocks in its body. */
export function documentJson(blocks: readonly NodeJson[], attrs?: AttrValues): NodeJson {
  const empty = documentSchema.getPresetJson()
  const content = empty.content!.map(child =>
    child.type === 'edit_area' ? { ...child, content: blocks } : child,
  )
  return { ...empty, attrs: { ...empty.attrs, ...attrs }, content }
}

/** The document that the JSON describes, its derived state up to date. */
export function loadDocument(json: NodeJson): RootNode {
  const root = documentSchema.nodeFromJSON(json)
  if (!(root instanceof RootNode)) throw new Error('The document type makes other nodes.')
  return root.updateState()
}

export function documentOf(...blocks: readonly NodeJson[]): RootNode {
  return loadDocument(documentJson(blocks))
}
