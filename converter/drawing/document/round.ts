/** To a thousandth: nobody sees more, and files hold thousands of numbers. */
export const round = (value: number): number => Math.round(value * 1000) / 1000
