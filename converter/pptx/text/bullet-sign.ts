import { showIcons } from '../../fonts/icons.ts'
import { solidSignOf } from '../../fonts/solid-signs.ts'
import { isSymbolFont, symbolText } from '../../fonts/symbol-fonts.ts'
import type { Bullet, BulletProperties } from './bullets.ts'

/** A share of the text's size: from here on down, a large dot looks like the usual small one. */
const smallDot = 0.7

/** A bullet smaller than its text, with the sign and the size that make it look as it does for its author. */
export function withSeenSize(properties: BulletProperties): BulletProperties {
  const { bullet, font, size } = properties
  if (bullet?.kind !== 'sign' || !size || !('share' in size) || size.share >= 1) return properties
  const sign = signInFont(bullet.sign, font)
  const scale = solidSignOf(font ?? undefined, sign)?.scale
  const share = Math.min(1, size.share * (scale ?? 1))
  // A large dot this small would stand at the foot of its line, where the small one stands in the middle.
  if (sign === '●' && share <= smallDot) {
    const small: Bullet = { kind: 'sign', sign: '•' }
    return { ...properties, bullet: small, size: undefined, isCentered: undefined }
  }
  return scale ? { ...properties, size: { share } } : properties
}

/** A share of the text's size: signs from here on are replaced by `largeSigns`. */
const largeShare = 1.5

/** Larger forms of signs: the sign itself in a much larger font would push its line down. */
const largeSigns: ReadonlyMap<string, string> = new Map([
  ['•', '●'],
  ['▪', '■'],
])

/** A sign as it looks in its font, which other devices lack. */
export function bulletSign(sign: string, { font, size }: BulletProperties): string {
  const shown = signInFont(sign, font)
  const isLarge = size && 'share' in size && size.share >= largeShare
  return (isLarge && largeSigns.get(shown)) || shown
}

function signInFont(sign: string, font: string | null | undefined): string {
  // In a font for texts, only codes for private use stand for signs.
  const shown =
    font && isSymbolFont(font)
      ? symbolText(font, sign)
      : symbolText('', showIcons(font ?? '', sign))
  // Diagrams write their signs twice.
  const [first = ''] = shown.trim()
  // Codes for private use and halves of surrogate pairs (all that .ppt files keep of an emoji) have no shape to draw.
  return /^[\uD800-\uF8FF]?$/.test(first) ? '•' : first
}
