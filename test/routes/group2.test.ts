import { openRoutes } from './openRoutes'

openRoutes(2)
