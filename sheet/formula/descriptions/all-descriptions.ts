/*
 * Joins the texts of the categories into one map by function name, built once when the module is
 * first loaded.
 */
import { dateAndTime } from './date-and-time.ts'
import { engineering } from './engineering.ts'
import { financial } from './financial.ts'
import type { FunctionCategory, FunctionDescriptions } from './function-description.ts'
import { information } from './information.ts'
import { logical } from './logical.ts'
import { lookupAndReference } from './lookup-and-reference.ts'
import { mathAndTrigonometry } from './math-and-trigonometry.ts'
import { readDescriptions } from './read-descriptions.ts'
import { statistical } from './statistical.ts'
import { textAndData } from './text-and-data.ts'

/**
 * The record type demands a text for each category, so a new category doesn't compile until it has
 * one here.
 */
const texts: Readonly<Record<FunctionCategory, string>> = {
  date_and_time: dateAndTime,
  engineering,
  financial,
  information,
  logical,
  lookup_and_reference: lookupAndReference,
  math_and_trigonometry: mathAndTrigonometry,
  statistical,
  text_and_data: textAndData,
}

/**
 * If two texts describe the same name, the later one wins. Object.entries widens the keys to
 * string, hence the cast.
 */
export const functionDescriptions: FunctionDescriptions = new Map(
  Object.entries(texts).flatMap(([category, text]) => [
    ...readDescriptions(text, category as FunctionCategory),
  ]),
)
