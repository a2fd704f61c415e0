/** Where the engine reports what went wrong and doesn't stop it. */
export const logger: Pick<Console, 'error' | 'warn'> = console
