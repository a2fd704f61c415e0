/*
 * Ties the tree's state to the drag tools, which are made on first use and kept in `dragTools`.
 * `draggingProps` gives a row its drag source: the handlers of `TreeDragging`, a ghost of the
 * node, and what `getDraggingProps` adds. During a drag, `TreeDragging` asks back for the tree's
 * current props and lists. A finished move ends in `reportMove`, where the tree is prepared anew
 * before the owner hears of it.
 */
import { defineComponent, markRaw, type PropType } from 'vue'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { deepMerge } from '#kit/core/deep-merge.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import type { DragSourceOptions } from '../drag/drag-drop-target.ts'
import { DragZone } from '../drag/drag-zone.ts'
import { type Landing, TreeDragging, type TreeDragHooks } from './tree-dragging.ts'
import type { TreeNode } from './tree-node.ts'
import { treeSelection } from './tree-selection.ts'

/** Adds to `treeSelection` that nodes can be dragged to other places in the tree. */
export const draggableNodes = defineComponent({
  mixins: [treeSelection],
  props: {
    draggable: {
      type: [Object, Boolean, String] as PropType<TreeDragHooks | boolean | 'append-only' | 'full'>,
      default: false,
      validator: (value: unknown) =>
        typeof value !== 'string' || value === 'append-only' || value === 'full',
    },
    getDraggingProps: {
      type: Function as PropType<(node: TreeNode) => DragSourceOptions>,
      default: () => ({}),
    },
    /** Refuses a landing with false: this one while the node is held there, the next one when it is dropped. */
    validateDrag: { type: Function as PropType<(landing: Landing) => unknown>, default: () => {} },
    validateDrop: { type: Function as PropType<(landing: Landing) => unknown>, default: () => {} },
    dragging: Boolean,
  },
  data() {
    // `dragTools` is raw because `TreeDragging` has `#private` fields, which can't be read through
    // a Vue proxy. It is also written while rows are drawn, which must not ask for another
    // drawing.
    return {
      currentDragging: this.dragging,
      draggingId: `dragging-${uuid()}`,
      /** Made when a node is dragged first */
      dragTools: markRaw({
        zone: undefined as DragZone | undefined,
        dragging: undefined as TreeDragging | undefined,
      }),
    }
  },
  emits: eventNames('update:data', 'drop'),
  computed: {
    isDraggable(): boolean {
      return Boolean(this.draggable)
    },
    // A boolean gives the type "full", even false: whether nodes can be dragged at all is for
    // `isDraggable` to say.
    dragHooks(): TreeDragHooks {
      if (typeof this.draggable === 'object') return this.draggable
      return { type: typeof this.draggable === 'string' ? this.draggable : 'full' }
    },
  },
  watch: {
    // A drag writes `currentDragging` itself, so the prop counts only at the start and when it
    // changes.
    dragging(dragging: boolean) {
      this.currentDragging = dragging
    },
  },
  beforeUnmount() {
    const { zone } = this.dragTools
    if (zone) getAppProperties(this).$ddm?.destroyDragZone(zone)
  },
  methods: {
    // Needs `$el`, so it can't run before the tree is mounted. That is why `draggingProps` hands
    // over this method and not a zone.
    getInnerDragZone(): DragZone {
      if (this.dragTools.zone) return this.dragTools.zone
      const payload = { componentName: 'TreePanel' }
      const { draggingId = this.draggingId } = this.dragHooks
      const zone = new DragZone(this.$el, { draggingId }, payload)
      getAppProperties(this).$ddm?.registerDragZone(zone)
      this.dragTools.zone = zone
      return zone
    },
    treeDragging(): TreeDragging {
      // The callback runs at each question, so that one `TreeDragging` serves the tree for life
      // and still sees changed props.
      this.dragTools.dragging ??= new TreeDragging(() => ({
        fields: this.fields,
        nodes: this.nodes,
        draggable: this.dragHooks,
        itemClass: `${this.prefixCls}-node`,
        element: this.$el,
        scrollRoot: this.getScrollRoot(),
        findNode: id => this.nodesMap.get(id),
        validateDrag: this.validateDrag,
        validateDrop: this.validateDrop,
        setDragging: isDragging => {
          this.currentDragging = isDragging
        },
        // Children come first, so that the branch doesn't open without them.
        openNode: async node => {
          await this.fetchChild(node)
          node.expanded = true
        },
        // `prepare` must come before the events: the lists have changed, but the nodes still carry
        // their old parents and levels.
        reportMove: move => {
          this.prepare()
          $emit(this, 'update:data', this.nodes)
          $emit(this, 'drop', move)
        },
      }))
      return this.dragTools.dragging
    },
    /** For the drag source around a node's row */
    draggingProps(node: TreeNode) {
      const options: DragSourceOptions = {
        ...this.treeDragging().options,
        ghostCls: 'v-tree-panel-dd',
        getTargetEl: () => this.createGhost(node),
      }
      return {
        draggingId: this.dragHooks.draggingId ?? this.draggingId,
        payload: { componentName: 'TreePanel' },
        dragProps: deepMerge(options, this.getDraggingProps(node)),
        getDragZone: this.getInnerDragZone,
        // The tree's own scroll area isn't known yet: the first step of a drag sets it.
        autoScrollElement: !this.showScrollbar,
      }
    },
    // Copies only the icon and the title from the drawn row, under the tree's own classes so that
    // its styles apply. If the row isn't drawn, `getNodeEl` gives false and the ghost stays empty.
    createGhost(node: TreeNode): HTMLElement {
      const { prefixCls } = this
      const ghost = document.createElement('div')
      ghost.className = prefixCls
      const content = ghost.appendChild(document.createElement('div'))
      content.className = `${prefixCls}-node-content-wrapper`
      const row = this.getNodeEl(this.fields.idOf(node))
      const shown = row ? row.querySelectorAll(`.v-tree-panel-icon, .${prefixCls}-title`) : []
      content.append(...[...shown].map(element => element.cloneNode(true)))
      return ghost
    },
  },
})
