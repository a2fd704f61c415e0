/** A development build says more on the console. */
export const __DEV__: boolean = import.meta.env.DEV

/**
 * A build for test pages without any layout (`vite build --mode no-layout`), where every element
 * has the size 0 and must count as visible all the same.
 */
export const __TEST__: boolean = import.meta.env.MODE === 'no-layout'

/** The kit's, for apps. */
export { version as __VERSION__ } from '../../package.json'

/** False where the page is rendered ahead of time and has no window. */
export const isServer: boolean = typeof window === 'undefined'
