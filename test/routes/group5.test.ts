import { openRoutes } from './openRoutes'

openRoutes(5)
