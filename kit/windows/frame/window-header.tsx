/*
 * Draws a window's title bar with its tools, and turns presses into events without changing the
 * window itself. The inner component draws the tool buttons and emits an event named after the
 * pressed one. The title bar hands its own tool props down and emits those events again to its
 * parent. Whether the window is maximized comes in as a prop, so the parent must update it after a
 * maximize or restore before the bar offers the opposite.
 */
import { defineComponent, type VNode, withDirectives } from 'vue'
import { iconAsButton } from '#kit/controls/icon-as-button.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import {
  vIconHamburger,
  vIconWintoolClose,
  vIconWintoolFullscreen,
  vIconWintoolHelp,
  vIconWintoolMinimize,
  vIconWintoolUnfullscreen,
} from '#kit/core/icon/icon-registry.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import { iconBlock } from '../icon-block.tsx'
import '#kit/core/theme.css'
import './window-header.css'

// The part after `window-tool-` must equal a `Tool`, because `renderTool` builds the icon's name
// from it.
registerIcon('window-tool-close', vIconWintoolClose)
registerIcon('window-tool-maximize', vIconWintoolFullscreen)
registerIcon('window-tool-restore', vIconWintoolUnfullscreen)
registerIcon('window-tool-help', vIconWintoolHelp)
registerIcon('window-tool-minimize', vIconWintoolMinimize)
registerIcon('app-window-header-hamburger', vIconHamburger)

/**
 * Both components declare these props, and the title bar also uses the keys to pass the values on.
 * Vue turns an absent Boolean prop into false, so tools that show unless they are turned off need
 * the default true.
 */
const toolProps = {
  showHelp: Boolean,
  showMinimize: { type: Boolean, default: true },
  showMaximize: { type: Boolean, default: true },
  /** Accepted, and without a tool */
  showFullscreen: Boolean,
  showClose: { type: Boolean, default: true },
  maximized: Boolean,
  darkTheme: Boolean,
}

/**
 * Each name serves at once as event, CSS class, key of the label's text and end of the icon's
 * name, so renaming one means changing those, too.
 */
type Tool = 'help' | 'minimize' | 'restore' | 'maximize' | 'close'

/** The colours of each tool's icon (`icon-sets.css`) */
const iconSets: Readonly<Record<Tool, { readonly light: string; readonly dark: string }>> = {
  help: { light: 'set21', dark: 'set23' },
  minimize: { light: 'set21', dark: 'set21' },
  restore: { light: 'set21', dark: 'set21' },
  maximize: { light: 'set21', dark: 'set21' },
  close: { light: 'set22', dark: 'set23' },
}

/** The buttons at the end of a title bar */
export const WindowHeaderToolWrapper = defineComponent({
  name: 'WindowHeaderToolWrapper',
  mixins: [stringKey],
  props: toolProps,
  emits: eventNames('help', 'minimize', 'restore', 'maximize', 'close'),
  methods: {
    renderTool(tool: Tool): VNode {
      const press = () => $emit(this, tool)
      return (
        <div key={tool} class={['tool', tool]}>
          <Icon
            name={`window-tool-${tool}`}
            svgIconSet={iconSets[tool][this.darkTheme ? 'dark' : 'light']}
            {...iconAsButton(this._i18n('common', tool), press)}
          />
        </div>
      )
    },
  },
  // Restore and maximize share one place: `showMaximize` governs both, and `maximized` picks which
  // of them is drawn.
  render() {
    const { showHelp, showMinimize, showMaximize, showClose, maximized } = this
    return (
      <div class={['window-header-tool-wrapper', this.darkTheme ? 'dark' : 'light']}>
        {showHelp && this.renderTool('help')}
        {showMinimize && this.renderTool('minimize')}
        {showMaximize && this.renderTool(maximized ? 'restore' : 'maximize')}
        {showClose && this.renderTool('close')}
      </div>
    )
  },
})

/** The title bar of a window */
export const WindowHeader = defineComponent({
  name: 'WindowHeader',
  mixins: [stringKey],
  props: {
    ...toolProps,
    iconUrl: String,
    title: String,
    showAppIcon: { type: Boolean, default: true },
    showHamburgerIcon: Boolean,
    isModalized: Boolean,
    isWizard: Boolean,
    draggable: Boolean,
    inMobile: Boolean,
  },
  emits: eventNames(
    'fullscreen',
    'help',
    'minimize',
    'restore',
    'maximize',
    'close',
    'click-hamburger-icon',
  ),
  methods: {
    // The element exists only while the title bar is mounted; before that the ref is undefined,
    // which the cast hides from the type checker.
    getTitleEl(): HTMLElement {
      return this.$refs.title as HTMLElement
    },
  },
  render() {
    const { title = '', iconUrl, maximized } = this
    const header = {
      class: [
        'v-window-header-wrapper',
        {
          'modal-win': this.isModalized,
          'wizard-win': this.isWizard,
          draggable: this.draggable,
          'mobile-fit': this.inMobile,
        },
      ],
      onDblclick: ({ target }: MouseEvent) => {
        // On a button two quick clicks are two presses of it.
        if ((target as Element).closest('[role="button"]')) return
        $emit(this, maximized ? 'restore' : 'maximize')
      },
    }
    // Reads the current value of each shared prop by name, so one added to `toolProps` reaches the
    // tools without a change here.
    const tools = {
      ...Object.fromEntries(Object.keys(toolProps).map(name => [name, Reflect.get(this, name)])),
      // Events of a Vue component don't bubble to its grandparent, so each tool's event has to be
      // emitted again. A new tool needs its line here as well as an entry in `emits`.
      onHelp: () => $emit(this, 'help'),
      onMinimize: () => $emit(this, 'minimize'),
      onRestore: () => $emit(this, 'restore'),
      onMaximize: () => $emit(this, 'maximize'),
      onClose: () => $emit(this, 'close'),
    }
    const text = withDirectives(
      <div ref="title" class="v-window-header-title">
        {title}
      </div>,
      [[tooltip, { content: title, overflowOnly: true }]],
    )
    const hamburger = {
      name: 'app-window-header-hamburger',
      svgIconSet: 'set13',
      // It opens the list of pages, which has the window's title as its name.
      ...iconAsButton(title || this._i18n('common', 'more'), () =>
        $emit(this, 'click-hamburger-icon'),
      ),
    }
    // Without an `iconUrl` the app icon's block is still drawn, with no picture; only
    // `showAppIcon` removes it.
    return (
      <div {...header}>
        {this.showHamburgerIcon && <Icon {...hamburger} />}
        {this.showAppIcon && iconBlock(iconUrl, 'app-icon')}
        <div class="v-window-header-text">
          {text}
          {this.$slots['sub-title']?.()}
        </div>
        <WindowHeaderToolWrapper {...tools} />
      </div>
    )
  },
})
