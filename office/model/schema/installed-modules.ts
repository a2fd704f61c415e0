// Modules that add their members to nodes, fragments and schemas when they load. The schema imports
// them, so whoever has a schema has them all.
import '../dom/schema-members.ts'
import '../positions/node-members.ts'
import '../selection/selection-kinds.ts'
