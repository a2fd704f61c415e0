import { isEqual } from 'es-toolkit'
import {
  type ComponentPublicInstance,
  defineComponent,
  h,
  type PropType,
  resolveDynamicComponent,
} from 'vue'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { log, tableLog } from '#kit/core/console.ts'
import type { ComponentInstance } from '#kit/core/events/component-instance.ts'
import { $on } from '#kit/core/events/registry.ts'
import { inject, type Provided, provide } from '#kit/core/provide.ts'
import './layout.css'
import type { LayoutData } from './layout-manager.ts'
import type { LayoutNode } from './layout-path.ts'

type NodeInstance = ComponentInstance &
  LayoutNode & { readonly order: number; readonly active: boolean }

const unstyled: LayoutData = { styles: {}, props: {}, priority: -1, paths: [] }

/**
 * A region of a container, such as the body of a panel. The layout manager gives it its paddings,
 * margins and height by where it stands among the other layout nodes.
 */
export const Layout = defineComponent({
  name: 'Layout',
  mixins: [
    provide('layout'),
    inject<'layout', Provided<NodeInstance>>('layout'),
    inject<'layout-container', Provided<ComponentPublicInstance>>('layout-container'),
  ],
  props: {
    /** An element, or a component by its registered name. */
    tag: { type: String, default: 'div' },
    type: { type: String, default: 'none' },
    /** Place among the siblings; equal ones stand in the order in which they came. */
    order: { type: Number, default: 0 },
    /** CSS properties of the element that also get a layout style: `{ 'layout-padding': 'padding' }` */
    customLayoutStyles: {
      type: Object as PropType<Readonly<Record<string, string>>>,
      default: () => ({}),
    },
  },
  emits: ['keydown'],
  data() {
    return {
      children: [] as NodeInstance[],
      parent: null as NodeInstance | null,
      /** False while the tab pane around the node is not shown. */
      active: true,
      stopFollowing: [] as (() => void)[],
    }
  },
  computed: {
    /** The parent's nodes, this one among them. */
    sibling(): readonly NodeInstance[] | null {
      return (this.parent?.children as readonly NodeInstance[] | undefined) ?? null
    },
    layoutData(): LayoutData {
      return getAppProperties(this).$layoutManager?.getLayoutData(this) ?? unstyled
    },
    isPassThrough(): boolean {
      return this.layoutData.props['pass-through'] ?? false
    },
    /**
     * Gives back the previous object, which Vue passes behind the component, while its values are the
     * same. Layout data is new whenever a node inside comes or goes; a new style would then render all
     * of the content again, and cut off the transitions in it.
     */
    layoutStyle(_node?: unknown, former?: Record<string, string>): Record<string, string> {
      const { styles } = this.layoutData
      const variables = Object.entries(styles).map(([name, value]) => [`--ovc-${name}`, value])
      const own = Object.entries(this.customLayoutStyles).flatMap(([name, property]) => {
        const value = styles[name]
        return value === undefined ? [] : [[property, value]]
      })
      const style = Object.fromEntries([...variables, ...own])
      return former && isEqual(style, former) ? former : style
    },
  },
  mounted() {
    if (!getAppProperties(this).$layoutManager) return
    this.layout?.register(this)
    this.parent = this.layout?.instance ?? null
    const pane = this['layout-container']?.instance
    if (!pane) return
    this.stopFollowing = [
      $on(pane, 'activate', this.onContainerActivate),
      $on(pane, 'deactivate', this.onContainerDeactivate),
    ]
  },
  beforeUnmount() {
    this.layout?.unregister(this)
    for (const stop of this.stopFollowing) stop()
  },
  methods: {
    register(child: NodeInstance): void {
      this.children.push(child)
    },
    unregister(child: NodeInstance): void {
      this.children = this.children.filter(other => other !== child)
    },
    /** -1 for a root node and for one that is not active. */
    getSiblingIndex(): number {
      if (!this.sibling || !this.active) return -1
      return this.sibling
        .filter(node => node.active)
        .sort((a, b) => a.order - b.order)
        .indexOf(this)
    },
    onContainerActivate(): void {
      this.active = true
    },
    onContainerDeactivate(): void {
      this.active = false
    },
    onKeydown(event: KeyboardEvent): void {
      this.$emit('keydown', event)
    },
    onClick(event: MouseEvent): void {
      if (!getAppProperties(this).$layoutManager?.debug) return
      event.stopPropagation()
      log('Layout on this element ', this.$el, 'with below paths: ')
      tableLog(this.layoutData.paths)
    },
  },
  render() {
    const tag = resolveDynamicComponent(this.tag)
    const props = {
      class: [
        'v-layout',
        { 'pass-through': this.isPassThrough },
        `layout-${this.type.replace('.', '-')}`,
      ],
      style: this.layoutStyle,
      onKeydown: this.onKeydown,
      onClick: this.onClick,
    }
    const content = () => this.$slots.default?.()
    return typeof tag === 'string' ? h(tag, props, content()) : h(tag as object, props, content)
  },
})
