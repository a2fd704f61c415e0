import { defineConditional } from '../conditions/conditional.ts'
import { createCriterion } from '../conditions/criterion.ts'

/** Texts that spell a number are neither above nor below another one. */
export const fileConditions = defineConditional((condition, context) => {
  const criterion = createCriterion(condition, context)
  if (!criterion.isOrder) return criterion
  return { test: value => typeof value !== 'string' && criterion.test(value) }
})
