import { testRouteGroup } from './testRouteGroup'

testRouteGroup(3)
