import type { ComponentObjectPropsOptions, PropType } from 'vue'

/** Says what a property takes where the framework only knows "an object" or "a function". */
export function definePropType<T>(type: unknown): PropType<T> {
  return type as PropType<T>
}

/** A validator of a property that takes only these values */
export function oneOf(values: readonly unknown[]): (value: unknown) => boolean {
  return value => values.includes(value)
}

/** Gives its argument back: it only checks that these are properties, and keeps their exact types. */
export function buildProps<Props extends ComponentObjectPropsOptions>(props: Props): Props {
  return props
}
