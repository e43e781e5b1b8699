import { openRoutes } from './openRoutes'

openRoutes(3)
