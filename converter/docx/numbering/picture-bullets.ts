import type { OfficePackage } from '../../container/office-package.ts'
import type { ImageNames } from '../../images/image-names.ts'
import { childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'

/** By their ids, the names of the pictures that stand before items instead of a sign. `part` is the one that `root` is of. */
export function readPictureBullets(
  root: XmlElement | undefined,
  part: string,
  file: OfficePackage,
  images: ImageNames,
): ReadonlyMap<string, string> {
  const names = new Map<string, string>()
  for (const bullet of childrenNamed(root, 'w:numPicBullet')) {
    const picture = file.relationshipsOf(part).get(findReference(bullet) ?? '')
    if (!picture || picture.external || !file.has(picture.target)) continue
    names.set(bullet.attributes['w:numPicBulletId'] ?? '', images.nameOf(picture.target))
  }
  return names
}

/** The id of the relationship that leads to the picture. */
function findReference(parent: XmlElement): string | undefined {
  for (const child of elements(parent)) {
    if (child.name === 'v:imagedata') return child.attributes['r:id']
    if (child.name === 'a:blip') return child.attributes['r:embed']
    const found = findReference(child)
    if (found !== undefined) return found
  }
  return undefined
}
