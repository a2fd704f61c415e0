/*
 * Checks how an item's config is laid over a template: actions and custom requesters merge by
 * name, other fields are replaced whole.
 */
import { expect, it } from 'vitest'
import { mergeItemConfig } from './type-config.ts'

const file = { id: 1, name: 'a.pdf', size: 1 }

it('merges the actions of an item field by field over those of its template', () => {
  const template = {
    actions: { download: { hidden: true, disabled: true }, print: { hidden: true } },
  }
  // Null counts as not set, so the template's `hidden: true` survives; false is a value and
  // replaces `disabled: true`.
  const actions = { download: { hidden: null, disabled: false }, sign: { hidden: false } }
  expect(mergeItemConfig(template, { ...file, actions }).actions).toEqual({
    download: { hidden: true, disabled: false },
    print: { hidden: true },
    sign: { hidden: false },
  })
})

it('lets an item take away what its template gives', () => {
  const template = {
    requestDownload: '/download',
    copyable: false,
    requestCustomAction: { sign: true, fax: true },
  }
  // Outside the actions null does replace, so no download address is left.
  expect(
    mergeItemConfig(template, {
      ...file,
      requestDownload: null,
      requestCustomAction: { fax: false },
    }),
  ).toMatchObject({
    requestDownload: null,
    copyable: false,
    requestCustomAction: { sign: true, fax: false },
  })
})
