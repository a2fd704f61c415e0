import { expect, it } from 'vitest'
import { makePackage } from '../testing/make-package.ts'
import { FileImages } from './file-images.ts'

it('does without a drawing that shows large pictures too often', async () => {
  const images = new FileImages(
    makePackage({ 'word/document.xml': '<w:document/>', 'a.png': new Uint8Array(2_000_000) }),
  )
  const image = `<image href="${images.nameOf('a.png')}"/>`
  const drawing = images.nameOfDrawing(`<svg>${image.repeat(300)}</svg>`)
  expect(await images.urlOf(drawing)).toBeUndefined()
})
