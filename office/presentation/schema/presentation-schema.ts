import { TrackingSchema } from '#office/model/schema/tracking-schema.ts'
import { presentationSchemaSpec } from './presentation-spec.ts'

/** The schema of presentations. Older ones are raised to it before they are read. */
export const presentationSchema = new TrackingSchema(presentationSchemaSpec)
