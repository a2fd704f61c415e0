/*
 * Renders the help texts, parses the pages as XML and holds their structure against the English
 * one, which is parsed once while this module loads. The last group copies that page into the
 * test's own document, where the imported style sheet and script open and close its sections.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { renderHelpPage } from './help-page.ts'
import './help.css'
import './script/toggle.js'

/**
 * Loaded eagerly, as `it.each` needs the list while the tests are being collected.
 */
const texts = import.meta.glob<string>('./texts/*.md', {
  eager: true,
  import: 'default',
  query: '?raw',
})

/** Fails unless the page is well-formed XML. */
function parsePage(text: string, meetingsArticle?: string): Document {
  const page = renderHelpPage(text, { language: 'en', meetingsArticle })
  const parsed = new DOMParser().parseFromString(page, 'application/xhtml+xml')
  // The parser doesn't throw on broken XML but puts a `parsererror` element into its result;
  // without one the text is undefined.
  expect(parsed.querySelector('parsererror')?.textContent).toBeUndefined()
  return parsed
}

const blocks = 'h1, h2, h3, h4, p, ol, ul, li, table, tr, .section'
/**
 * Names of the blocks in document order, such as h2, p, ul, li; the wording plays no part.
 */
const outline = (page: Document) =>
  [...page.querySelectorAll(blocks)].map(element => element.localName)

const english = parsePage(texts['./texts/en.md'] ?? '')

describe('the help texts', () => {
  it('stand in thirteen languages', () => {
    const languages = Object.keys(texts).map(file => file.slice('./texts/'.length, -'.md'.length))
    expect(languages.join(' ')).toBe('cs de en es fr it ja ko nl pl ru zh_CN zh_HK')
  })

  it('have eight sections, 25 topics, 14 notes and one table', () => {
    const count = (selector: string) => english.querySelectorAll(selector).length
    expect(['h2', 'h3', '.section', 'table'].map(count)).toEqual([8, 25, 14, 1])
    expect([...english.querySelectorAll('body > div')].map(body => body.id)).toEqual([
      'before',
      'getting',
      'navigating',
      'teamschannels',
      'Chats',
      'messaging',
      'organizing',
      'personalizing',
    ])
  })

  it.each(Object.entries(texts))('%s tells the same in the same order', (_file, text) => {
    const page = parsePage(text)
    expect(outline(page)).toEqual(outline(english))
    // Inside code such marks may stand as text, so it is taken out before the search.
    for (const code of page.querySelectorAll('code')) code.remove()
    // Marks that Markdown did not take for marks, as happens between letters and punctuation.
    expect(page.body.textContent).not.toMatch(/\*\*|`|\]\(/)
  })
})

it('links the meetings article only when its address is set', () => {
  const text = 'See [the article](meetings) and [another](https://other.example).'
  expect(parsePage(text).querySelector('a')).toBeNull()
  // The `&` and the quotes would break the XML if they went in unescaped; read back, the address
  // is whole. The link to another address stays plain text in both cases.
  const links = parsePage(text, 'https://help.example/?a=1&b="2"').querySelectorAll('a')
  expect(
    [...links].map(link => [link.textContent, link.getAttribute('href'), link.target]),
  ).toEqual([['the article', 'https://help.example/?a=1&b="2"', '_blank']])
})

it('shows markup in a text as it is written', () => {
  const page = parsePage('Tap <b>Send</b>\n\n<script>alert(1)</script>')
  expect(page.body.textContent?.trim()).toBe('Tap <b>Send</b>\n<script>alert(1)</script>')
})

describe('a section', () => {
  beforeEach(() => {
    document.body.innerHTML = english.body.innerHTML
  })

  // Counts from 0: 1 is `getting`, 4 is `Chats`.
  const tap = (section: number) => document.querySelectorAll<HTMLElement>('h2 a')[section]?.click()
  const open = () =>
    [...document.querySelectorAll<HTMLElement>('body > div')]
      .filter(body => body.checkVisibility())
      .map(body => body.id)

  it('opens by a tap on its heading, closes by a second one, and leaves the others alone', async () => {
    expect(open()).toEqual([])
    tap(1)
    tap(4)
    await expect.poll(open).toEqual(['getting', 'Chats'])
    tap(1)
    await expect.poll(open).toEqual(['Chats'])
  })
})
