/**
 * What is kept on drawn elements beside their measures, by name. Whoever writes a value adds its name and type here, so
 * that all who read it know what it is:
 *
 *     declare module '#office/view/core/pm-element/element-data.ts' {
 *       interface ElementData { line_count: number }
 *     }
 */
// biome-ignore lint/suspicious/noEmptyInterface: others fill it
export interface ElementData {}
