/*
 * Draws a page with one titled section for each entry of a table, under a header that switches
 * language, direction and icon form, and builds the app that carries it. createGallery installs
 * the kit's plugins on a new app, waits for the first language and hands the app back unmounted,
 * so the caller decides where it goes. The header's controls change the component's data; watchers
 * and the render function carry those changes on to the document, the icon manager and the
 * sections. A caller may pass a component of its own and get the same plugins around it.
 */
import { type App, type Component, createApp, defineComponent, type VNodeChild } from 'vue'
import {
  AlignManagerPlugin,
  BreakpointManagerPlugin,
  vButton as Button,
  DragDropManagerPlugin,
  ICON_TYPE,
  IconManagerPlugin,
  i18nPlugin,
  LayoutManagerPlugin,
  NotifyManagerPlugin,
  PopupManagerPlugin,
  vScrollbar as Scrollbar,
  ScrollbarPlugin,
  vMessageBoxWindowPlugin,
  vToastPlugin,
  WindowManagerPlugin,
} from '../index.ts'
import { languageCodes } from '../services/text/kit-tables.ts'
import { ButtonsSection } from './sections/buttons.tsx'
import { ContainersSection } from './sections/containers.tsx'
import { DatesSection } from './sections/dates.tsx'
import { FormRowsSection } from './sections/form-rows.tsx'
import { FormsSection } from './sections/forms.tsx'
import { FullFormSection } from './sections/full-form.tsx'
import { IconsSection } from './sections/icons.tsx'
import { MenusSection } from './sections/menus.tsx'
import { MessagesSection } from './sections/messages.tsx'
import { PanelsSection } from './sections/panels.tsx'
import { PopupsSection } from './sections/popups.tsx'
import { QuerySearchSection } from './sections/query-search.tsx'
import { ScrollingSection } from './sections/scrolling.tsx'
import { SelectsSection } from './sections/selects.tsx'
import { SmallControlsSection } from './sections/small-controls.tsx'
import { TablesSection } from './sections/tables.tsx'
import { TreesSection } from './sections/trees.tsx'
import { WindowsSection } from './sections/windows.tsx'
import './gallery.css'

/**
 * A title serves as heading, as link text and, through anchorOf, as the section's id. Sections are
 * drawn in the order they have here.
 */
const sections = {
  Buttons: ButtonsSection,
  Menus: MenusSection,
  'Tooltips and popups': PopupsSection,
  Forms: FormsSection,
  'Rows and grids': FormRowsSection,
  Selects: SelectsSection,
  'Small controls': SmallControlsSection,
  Dates: DatesSection,
  'One form': FullFormSection,
  'Query search': QuerySearchSection,
  Containers: ContainersSection,
  Panels: PanelsSection,
  Tables: TablesSection,
  Trees: TreesSection,
  Windows: WindowsSection,
  Scrolling: ScrollingSection,
  Messages: MessagesSection,
  Icons: IconsSection,
}

/**
 * The links in the header and the ids of the sections both come from here, so they stay in step:
 * 'Tooltips and popups' gives 'tooltips-and-popups'. Titles that differ only in case would share
 * an id.
 */
const anchorOf = (title: string) => title.toLowerCase().replaceAll(' ', '-')

/** Every component of the kit in every state, for eyes and tests; no part of the built viewer. */
const Gallery = defineComponent({
  name: 'Gallery',
  data: () => ({ language: 'enu', isRightToLeft: false, hasPictures: false }),
  watch: {
    // Runs before the component draws again, as Vue's watchers do by default, so the remade
    // sections are created under the new direction. It doesn't run for the starting value, so dir
    // is left alone until the first switch.
    isRightToLeft(isRightToLeft: boolean) {
      document.documentElement.dir = isRightToLeft ? 'rtl' : 'ltr'
    },
    // The icon manager is changed in place. hasPictures is not part of the content's key, so this
    // switch doesn't remake the sections.
    hasPictures(hasPictures: boolean) {
      const { $iconManager } = this
      if ($iconManager) $iconManager.iconType = hasPictures ? ICON_TYPE.BKG : ICON_TYPE.SVG
    },
  },
  // The root element outlives the app, so the direction has to be taken off it by hand.
  beforeUnmount() {
    document.documentElement.removeAttribute('dir')
  },
  methods: {
    async chooseLanguage({ target }: Event): Promise<void> {
      if (!(target instanceof HTMLSelectElement)) return
      // The language is recorded only after the change has finished, because it is part of the
      // content's key: recorded earlier, the sections would be remade while the old texts still
      // applied. If the change fails, the await throws and the key stays as it was.
      await this.$changeLang?.(target.value)
      this.language = target.value
    },
    renderHeader(): VNodeChild {
      const { $breakpointManager } = this
      return (
        <header class="gallery-header">
          <h1>Components</h1>
          <output class="gallery-breakpoint">
            {$breakpointManager?.current}
            {$breakpointManager?.mobile && ', mobile'}
          </output>
          <select aria-label="Language" value={this.language} onChange={this.chooseLanguage}>
            {languageCodes.map(code => (
              <option key={code}>{code}</option>
            ))}
          </select>
          <Button
            type="border"
            active={this.isRightToLeft}
            onClick={() => {
              this.isRightToLeft = !this.isRightToLeft
            }}
          >
            {{ default: () => 'Right to left' }}
          </Button>
          <Button
            type="border"
            active={this.hasPictures}
            onClick={() => {
              this.hasPictures = !this.hasPictures
            }}
          >
            {{ default: () => 'Icons as pictures' }}
          </Button>
          <nav class="gallery-sections" aria-label="Sections">
            {Object.keys(sections).map(title => (
              <a key={title} href={`#${anchorOf(title)}`}>
                {title}
              </a>
            ))}
          </nav>
        </header>
      )
    },
  },
  render() {
    // Components read their texts and measures when they are made, so a new key makes them anew.
    const content = () => (
      <main key={`${this.language} ${this.isRightToLeft}`} class="gallery-content">
        {Object.entries(sections).map(([title, Section]) => (
          <section key={title} id={anchorOf(title)} aria-label={title}>
            <h2>{title}</h2>
            <Section />
          </section>
        ))}
      </main>
    )
    return (
      <div class="gallery">
        {this.renderHeader()}
        <Scrollbar class="gallery-scroller">{{ default: content }}</Scrollbar>
      </div>
    )
  },
})

/**
 * The whole page, or a section alone. Waits for the first language: what shows earlier would keep the
 * names of its texts.
 */
export async function createGallery(content: Component = Gallery): Promise<App> {
  const app = createApp(content)
    .use(AlignManagerPlugin)
    .use(PopupManagerPlugin)
    .use(ScrollbarPlugin)
    .use(BreakpointManagerPlugin)
    .use(LayoutManagerPlugin)
    .use(IconManagerPlugin, { iconType: 'svg' })
    .use(i18nPlugin)
    .use(WindowManagerPlugin)
    .use(vMessageBoxWindowPlugin)
    .use(DragDropManagerPlugin)
    .use(NotifyManagerPlugin)
    .use(vToastPlugin)
  await app.config.globalProperties.$changeLang?.('enu')
  return app
}
