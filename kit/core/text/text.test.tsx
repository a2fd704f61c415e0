/*
 * Tests the text helpers of this folder through their results. The lookup of `stringKey` is tested
 * by mounting a small component, once with a stubbed host global and once with a text manager on
 * the app.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { defineComponent } from 'vue'
import { mount } from '../testing/mount.ts'
import { formatString } from './format-string.ts'
import { initName } from './initials.ts'
import { slugify } from './slugify.ts'
import { stringKey } from './string-key.ts'

const CancelText = defineComponent({
  mixins: [stringKey],
  // As early as a component may need a text.
  data() {
    return { text: this._i18n('common', 'cancel') }
  },
  render() {
    return this.text
  },
})

afterEach(() => vi.unstubAllGlobals())

it('takes texts from the host where the app has no text manager', () => {
  const text = () => mount(() => <CancelText />).textContent
  expect(text()).toBe('common:cancel')
  // An empty text from the host counts as none, so the section and key show here too.
  vi.stubGlobal('_T', () => '')
  expect(text()).toBe('common:cancel')
  vi.stubGlobal('_T', (section: string, key: string) => `${section} ${key} {0}`)
  expect(text()).toBe('common cancel {0}')
  // An element of a shown file, found by its id
  vi.stubGlobal('_T', document.createElement('h1'))
  expect(text()).toBe('common:cancel')
})

it('takes texts from the text manager of the app', () => {
  const host = mount(
    () => <CancelText />,
    app => {
      app.config.globalProperties.$i18n = (section, key) => `${section}/${key}`
    },
  )
  expect(host.textContent).toBe('common/cancel')
})

it('fills placeholders in any order', () => {
  // In a plain string replacement "$&" would insert the match; here it must stay literal, and
  // "{2}" stays because it has no value.
  expect(formatString('{1} of {0}, {2}', '$&', 3)).toBe('3 of $&, {2}')
})

it('shortens names to their initials', () => {
  expect(['ada byron lovelace', 'ada', '𝒶da ', ''].map(initName)).toEqual(['AL', 'A', '𝒶', ''])
})

it('makes ids that selectors can hold, different for different texts', () => {
  // The space gives "a_w_b" and the dot "a_1a_b". "_" is encoded too, so "_1" can't meet the "_1"
  // made from "1".
  const texts = ['a b', 'a.b', 'a_b', 'ab', '1', '_1', 'é', '']
  const ids = texts.map(slugify)
  expect(new Set(ids).size).toBe(texts.length)
  for (const id of ids) expect(CSS.escape(id)).toBe(id)
})
