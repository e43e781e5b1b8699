import { testRouteGroup } from './testRouteGroup'

testRouteGroup(7)
