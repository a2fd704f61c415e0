/*
 * Checks the icon and its manager together, on mounted elements and their computed styles.
 * `withType` installs the manager with a given type, and `square` is the drawing that most tests
 * look up by name. The table of icons belongs to the page, not to a test, so entries stay from one
 * test to the next; names used in one test should not be expected to be free in another.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { type App, nextTick } from 'vue'
import { mount } from '../testing/mount.ts'
import { drawIcon } from './drawing.ts'
import { Icon } from './icon.tsx'
import { ICON_TYPE, IconManager, IconManagerPlugin, registerIcon } from './icon-manager.ts'

const square = drawIcon({ grid: 16, parts: ['M2 2h12v12H2Z'] })
const withType = (iconType: 'svg' | 'bkg-img') => (app: App) => {
  app.use(IconManagerPlugin, { iconType })
}

// The spy keeps the expected reminders out of the output and lets tests count them.
beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  registerIcon('square', square)
})

describe('an icon', () => {
  it('is a drawing or a background, as the app says', async () => {
    const host = mount(() => <Icon name="square" svgIconSet="set01" />, withType('bkg-img'))
    const icon = host.querySelector('i')!
    expect(icon.className).toBe('v-icon square v-icon-size-normal is-bkg')
    expect(icon.childElementCount).toBe(0)
    // The drawing has no colour, so it arrives as a mask. The path is looked for in its encoded
    // form: `encodeURIComponent` turns each space into %20.
    expect(getComputedStyle(icon, '::before').maskImage).toContain('M2%202h12v12H2Z')

    // Vue keeps the app on the element that it was mounted in.
    const app = Reflect.get(host, '__vue_app__') as App
    // The type is reactive, so the mounted icon changes over without being mounted again, though
    // only after the next tick.
    app.config.globalProperties.$iconManager!.iconType = ICON_TYPE.SVG
    await nextTick()
    expect(icon.className).toBe('v-icon square icon-set01 is-svg')
    expect(icon.querySelector('svg')!.getAttribute('width')).toBe('16')
  })

  it('takes a size in pixels, and so does its drawing', () => {
    const icon = mount(() => <Icon name="square" size={[20, 24]} />, withType('svg'))
      .firstElementChild!
    expect(icon.getAttribute('style')).toBe('width: 20px; height: 24px;')
    const drawing = icon.querySelector('svg')!
    expect([drawing.getAttribute('width'), drawing.getAttribute('height')]).toEqual(['20', '24'])
  })

  it('is hidden from assistive technology unless it has a label', () => {
    const host = mount(
      () => [<Icon name="square" ariaLabel="" />, <Icon name="square" ariaLabel="Open" />],
      withType('svg'),
    )
    const hidden = [...host.querySelectorAll('i')].map(icon => icon.getAttribute('aria-hidden'))
    expect(hidden).toEqual(['true', 'false'])
  })

  it('says which drawing is missing, but not where the style sheet paints', () => {
    // A lookup in a plain object would find `constructor` on its prototype; the table is a Map and
    // finds nothing. With `sprite` the icon is painted, so no reminder is due.
    mount(() => <Icon name="constructor" sprite />, withType('svg'))
    expect(console.error).not.toHaveBeenCalled()
    mount(() => <Icon name="constructor" />, withType('svg'))
    expect(console.error).toHaveBeenCalledExactlyOnceWith(
      '[OrliVueComponents] constructor icon is not registered into icon manager.',
    )
  })

  it('can be set up for the whole app by its name', () => {
    // The settings hold for the name `square` alone, so the second icon stays enabled. The type
    // given on each icon wins over the app's background type.
    const host = mount(
      () => [<Icon name="square" type="svg" />, <Icon name="other" type="svg" svgIcon={square} />],
      app => {
        withType('bkg-img')(app)
        app.config.globalProperties.$configManager = {
          props: { icon: { square: { value: { disabled: true } } } },
          setProps() {},
        }
      },
    )
    expect([...host.querySelectorAll('i')].map(icon => icon.className)).toEqual([
      'v-icon square disabled is-svg',
      'v-icon other is-svg',
    ])
  })
})

describe('the icon manager', () => {
  it('enters its own list when drawings are first wanted', () => {
    const [first, second] = [drawIcon({ grid: 16, parts: [] }), drawIcon({ grid: 24, parts: [] })]
    const manager = new IconManager({
      icons: [{ name: 'late', component: first }, { name: 'none' }],
    })
    // The default type is a background, so the list has not been entered yet.
    expect(manager.get('late')).toBeUndefined()
    manager.iconType = ICON_TYPE.SVG
    expect([manager.get('late'), manager.get('none')]).toEqual([first, undefined])

    manager.register('late', second)
    // Without a component this changes nothing; it doesn't remove the entry.
    manager.register('late')
    manager.iconType = ICON_TYPE.BKG
    // The list is entered once per manager. If it were entered again here, `first` would replace
    // `second`.
    manager.iconType = ICON_TYPE.SVG
    expect(new IconManager().get('late')).toBe(second)
  })
})
