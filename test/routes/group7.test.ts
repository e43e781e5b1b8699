import { openRoutes } from './openRoutes'

openRoutes(7)
