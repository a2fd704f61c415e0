import { isMarkerRight } from '#common/text/lines/marker-room.ts'
import type { ListLevelJson } from '../../document-json.ts'
import { scriptNumbers } from '../../script-numbers.ts'
import { bulletText } from './bullet-sign.ts'
import { engineFormat } from './engine-format.ts'
import { isBesideText, type NumberingLevel } from './numbering-level.ts'

/** A level as the engine has it, with the number `start`. `sign` stands for that number where the engine can't write it. */
export function levelJson(
  level: NumberingLevel,
  index: number,
  start: number,
  plainNumbers: boolean,
  sign: string | undefined,
): ListLevelJson {
  const json: ListLevelJson =
    level.format === 'bullet'
      ? { start, format: bulletFormat(level), text: `%${index + 1}` }
      : { start, ...numberLook(level, plainNumbers, sign) }
  if (level.alignsRight || isBesideText(level)) json.align = 'right'
  // The engine has some formats at the right by itself.
  else if (isMarkerRight({ format: json.format ?? '' })) json.align = 'start'
  // Behind a number that fills its whole room, the text would else begin at once.
  if (level.follower === 'space') json.text += noBreakSpace
  return json
}

/** A number doesn't repeat the bullets of the levels above it. */
export function withoutBullets(
  level: NumberingLevel,
  levels: readonly NumberingLevel[],
): NumberingLevel {
  if (level.format === 'bullet') return level
  const text = level.text.replace(/%([1-9])/g, (place, number) =>
    levels[Number(number) - 1]?.format === 'bullet' ? '' : place,
  )
  return { ...level, text }
}

/**
 * Replaces "%1" to "%9" by the signs of those levels that have one. In the text around a number, signs are drawn in the
 * marker's font; as bullets, they would have another one.
 */
export function withSigns(
  level: NumberingLevel,
  signs: readonly (string | undefined)[],
): NumberingLevel {
  const text = level.text.replace(
    /%([1-9])/g,
    (place, number) => signs[Number(number) - 1] ?? place,
  )
  return { ...level, text }
}

const noBreakSpace = '\u00a0'

/** Whether the engine can't count in the level's format, so that each number is written as a sign. */
export function isWritten({ format }: NumberingLevel, plain: boolean): boolean {
  return !plain && scriptNumbers.has(format)
}

function numberLook(
  { format, text }: NumberingLevel,
  plain: boolean,
  sign: string | undefined,
): { format: string; text: string } {
  if (sign !== undefined) return { format: `bullet_${sign}`, text }
  if (plain && format !== 'none' && format !== 'decimalZero') return { format: 'decimal', text }
  return { format: engineFormat(format), text }
}

function bulletFormat(level: NumberingLevel): string {
  return level.picture === undefined ? `bullet_${bulletText(level)}` : `picture_${level.picture}`
}
