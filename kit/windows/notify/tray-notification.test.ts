/*
 * Checks that importing the tray notification is enough to register the icons of its kinds. The
 * names are written out here, so a change of the prefix or a kind makes it fail.
 */
import { expect, it } from 'vitest'
import { findIcon } from '#kit/core/icon/icon-manager.ts'
import './tray-notification.tsx'

it('brings the icons of all kinds of notices along', () => {
  const kinds = ['tips', 'suggestion', 'important']
  expect(kinds.filter(kind => !findIcon(`notify-tray-icon-${kind}`))).toEqual([])
})
