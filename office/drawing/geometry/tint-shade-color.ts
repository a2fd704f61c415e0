/**
 * Above 1, the factor moves the colour towards white; below, towards black. What isn't #rrggbb (such
 * as "transparent") stays as it is.
 */
export function tintShadeColor(color: string, factor: number): string {
  const channels = /^#?([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i.exec(color)?.slice(1)
  if (!channels) return color
  return `#${channels.map(channel => changeChannel(Number.parseInt(channel, 16), factor)).join('')}`
}

function changeChannel(value: number, factor: number): string {
  const changed = factor > 1 ? value + (255 - value) * (factor - 1) : value * factor
  const rounded = Math.min(255, Math.max(0, Math.round(changed)))
  return rounded.toString(16).padStart(2, '0')
}
