/**
 * Operations on parts of documents that the model itself doesn't know, such as tables, charts and
 * slides. Their modules put them on `Transform` with `mixinClassMembers` as they load, and add their
 * types here:
 *
 *     declare module '#office/editing/transforms/installed-operations.ts' {
 *       interface InstalledOperations { setChartConfig(…): this }
 *     }
 */
// biome-ignore lint/suspicious/noEmptyInterface: others fill it
export interface InstalledOperations {}
