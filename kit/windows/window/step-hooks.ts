import { definePropType } from '#kit/core/props.ts'

/** A property for what refuses a step by answering with false */
export const guard = { type: definePropType<() => unknown>(Function), default: () => {} }

/** A property for what is told of a step that is taken, and can't refuse it */
export const hook = { type: definePropType<() => unknown>(Function), default: () => {} }
