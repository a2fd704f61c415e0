import { own } from '#common/own.ts'
import { AttrSpec } from '../attrs/attr-spec.ts'
import type { AttrValues } from '../attrs/attr-values.ts'
import type { ContentExpression } from '../content/content-expression.ts'
import type { Node } from '../nodes/node.ts'
import type { LocalState, NodeBase, NodeCopyOptions, NodeOptions } from '../nodes/node-base.ts'
import { adoptChildren } from '../state/raised-children.ts'
import type { StateMap } from '../state/state-map.ts'
import { emptyObject } from '../values/empty.ts'
import type { NodeType } from './node-type.ts'
import type { Schema } from './schema.ts'
import type { NodeItemSpec } from './schema-spec.ts'
import { TypeBase } from './type-base.ts'

/**
 * Attributes, flags and derived state of one kind of node. Flags are getters, so that mixins can change
 * them on prototypes.
 */
export abstract class NodeTypeBase extends TypeBase {
  /** What nodes of the type may hold. The schema sets it once all types exist. */
  contentExpr!: ContentExpression
  /** the names of the schema's groups that the type is in */
  readonly group: string[] = []
  /** copies carry all of the attributes */
  readonly isAttrsCopyable: boolean
  readonly state_map: StateMap | undefined

  constructor(name: string, schema: Schema) {
    super(name, schema)
    this.isAttrsCopyable = AttrSpec.isAttrsCopyable(this.attrs)
    if (this.enableLocalAttrs) {
      this.state_map = schema.state_map
      this.state_map.registerOnDemand(name, () => this.registerLocalAttrsUpdateMap())
    }
  }

  override getFreezeList(): string[] {
    return [...super.getFreezeList(), 'attrs', 'clearable']
  }

  get isBlock(): boolean {
    return false
  }

  get isTextblock(): boolean {
    return false
  }

  get isInline(): boolean {
    return false
  }

  get isText(): boolean {
    return false
  }

  get isLeaf(): boolean {
    return this.contentExpr.isLeaf
  }

  get selectable(): boolean {
    return false
  }

  /** Clearing the formatting resets some attribute. */
  get clearable(): boolean {
    return Object.values(this.attrs).some(spec => spec.clearable)
  }

  get copyable(): boolean {
    return true
  }

  /** Whether a search for a selection that begins in such a node may go on outside it. */
  get canSelectionLeave(): boolean {
    return true
  }

  get draggable(): boolean {
    return false
  }

  /** For editors; nothing here reads it. */
  get textDraggable(): boolean {
    return true
  }

  /** Content parsed into a node of the type stays inside it. */
  get unbreakable(): boolean {
    return false
  }

  /** The view notes the sizes of the node's padding and content whenever it was drawn (`PmElement.syncDrawSize`). */
  get needHeightCalculating(): boolean {
    return false
  }

  /** For editors; nothing here reads it. */
  get deleteWhenEmpty(): boolean {
    return false
  }

  /** Nodes of the type keep derived state. */
  get enableLocalAttrs(): boolean {
    return true
  }

  isAttrsRequired(attrs?: AttrValues | null): boolean {
    return AttrSpec.isAttrsRequired(this.attrs, attrs)
  }

  computeAttrs(attrs?: AttrValues | null): AttrValues {
    return (
      (attrs ? undefined : this.getPresetAttrValues()) ?? AttrSpec.computeAttrs(this.attrs, attrs)
    )
  }

  /** The attributes after the changes; the very same record when there are none. */
  copyAttrs(
    attrs: AttrValues,
    changes?: AttrValues | null,
    { filter_copyable, loose }: NodeCopyOptions = {},
  ): AttrValues {
    const kept = filter_copyable ? AttrSpec.copyableAttrs(this.attrs, attrs) : attrs
    const changed = changes ? AttrSpec.copyAttrs(this.attrs, kept, changes, loose) : kept
    return changed === attrs ? attrs : AttrSpec.computeAttrs(this.attrs, changed)
  }

  /** The changes that undo `changes`. */
  invertAttrs(
    attrs: AttrValues,
    changes?: AttrValues | null,
    { loose }: NodeCopyOptions = {},
  ): AttrValues | undefined {
    return AttrSpec.invertAttrs(this.attrs, attrs, changes, loose)
  }

  /** Whether the content of one type could go on in the other, as when two blocks are joined. */
  compatibleContent(other: NodeTypeBase): boolean {
    return this === other || this.contentExpr.compatible(other.contentExpr)
  }

  /** Runs while a node is made. A copy has the old state by then, a new node none yet. */
  nodeConstructor(_node: NodeBase, _options?: NodeOptions): void {}

  getStateMap(): StateMap | undefined {
    return this.state_map
  }

  createDefaultLocalAttrs(_node: NodeBase): LocalState {
    return { cached_attrs: emptyObject }
  }

  /** Each class registers its own update functions, those of the base classes first. */
  registerLocalAttrsUpdateMap(): void {
    const stateMap = this.state_map
    if (!stateMap) return
    const registrations = NodeTypeBase.findFuncStack(this, 'registerSelfLocalAttrsUpdateMap')
    for (const register of registrations.reverse()) {
      if (typeof register === 'function') register.call(this, stateMap)
    }
  }

  /** Registers what this class adds, and only that: it never calls the one of its base class. */
  registerSelfLocalAttrsUpdateMap(stateMap: StateMap): void {
    stateMap.register(stateMap.UPDATE_END, this.name, 'set_parent_node', null, adoptChildren)
    stateMap.register(stateMap.SELF_END, this.name, 'cache_attrs', null, cacheAttrs)
  }

  /** Keeps the attribute, or what its absence means, in the node's state. */
  storeAttrToState(node: Node, key: string): unknown {
    const value = node.getAttrValue(key)
    node.setState(key, value)
    return value
  }

  /** The same for an attribute whose absence means what the state has as `inherited_` and its name. */
  storeInheritedAttrToState(node: Node, key: string): unknown {
    const value = own(node.attrs, key) ?? node.getState(`inherited_${key}`)
    node.setState(key, value)
    return value
  }

  /** What each class of an object's chain itself defines under the key, the most derived first. */
  static findFuncStack(object: object, key: string): unknown[] {
    const stack: unknown[] = []
    for (let owner: object | null = object; owner; owner = Object.getPrototypeOf(owner)) {
      const member = Object.getOwnPropertyDescriptor(owner, key)
      if (member) stack.push(member.value)
    }
    return stack
  }

  /** Makes the types of a schema, in the order in which they are declared. */
  static compile(
    specs: ReadonlyMap<string, NodeItemSpec>,
    schema: Schema,
  ): Record<string, NodeType> {
    const types: Record<string, NodeType> = Object.create(null)
    for (const [name, spec] of specs) types[name] = new spec.type(name, schema, spec)
    if (!types.doc) throw new RangeError("Every schema needs a 'doc' type")
    if (!types.text) throw new RangeError("Every schema needs a 'text' type")
    return types
  }
}

function cacheAttrs(node: Node): void {
  node.setState('cached_attrs', node.attrs)
}
